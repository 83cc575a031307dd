namespace Blastrix;

/// <summary>Leaves the store, which opens by itself after its announcement.</summary>
sealed class LeaveStore : Skill
{
    const string Close = "StorePanel/Close";

    public override bool IsDue => Hands.CanPush(Close);

    public override async Task Act()
    {
        await Hands.Wait(1);
        await Hands.Push(Close);
    }
}
