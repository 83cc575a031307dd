/*
 * Stays locked whatever happens: IsCompleted is constantly false and Force has an empty body.
 */
namespace Blastrix.Tests;

/// <summary>A lock that never opens.</summary>
class ShutLock : PlainItemLock
{
    public override bool IsCompleted() => false;
    public override string? GetName() => null;
    public override string? GetDescription() => null;
    protected override void Force() { }
}
