namespace Blastrix.Tests;

/// <summary>Keeps an item from the player, whatever he does.</summary>
class ShutLock : PlainItemLock
{
    public override bool IsCompleted() => false;
    public override string? GetName() => null;
    public override string? GetDescription() => null;
    protected override void Force() { }
}
