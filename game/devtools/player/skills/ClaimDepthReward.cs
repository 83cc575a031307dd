namespace Blastrix;

/// <summary>Opens the depth reward when its badge appears, and claims it.</summary>
sealed class ClaimDepthReward : Skill
{
    const string Badge = "DepthReward", Claim = "ClaimDepth";

    public override bool IsDue => Hands.CanPush(Badge) || Hands.CanPush(Claim);

    public override async Task Act()
    {
        if (Hands.CanPush(Claim) || await Hands.Push(Badge, patience: 0)) await Hands.Push(Claim);
        await Hands.WaitUntil(() => !Hands.CanPush(Claim), 2);
    }
}
