namespace Blastrix;

/// <summary>Selects the basic default bomb again when the free runs of another one are used up.</summary>
sealed class ReturnToPlainBomb : Skill
{
    const string Holder = "ReleaseButtons/ChooseBomb";

    public override bool IsDue => PlayerStatus.IsAtBase && Hands.CanPush(Holder);

    public override async Task Act()
    {
        if (await Hands.Push(Holder, patience: 0)) await Hands.MustPush("DefaultBombSelector/Select");
    }
}
