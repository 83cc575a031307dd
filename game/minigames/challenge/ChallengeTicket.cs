namespace Blastrix;

/// <summary>A currency that boxes and spin machines only contain while its lock is open.</summary>
public class ItemContext_ChallengeTicket : ItemContext_Currency
{
    [Authored] DSInstaller<DS_ItemBoxContainedLock> _containedLock = new();

    public override IDataSetInstaller[] GetInstallers() => [.. base.GetInstallers(), _containedLock];
}

/// <summary>Requires a running challenge.</summary>
public class ItemBoxContainedLock_Challenge : IItemBoxContainedLock
{
    public void Initialize(string itemKey) { }

    public bool IsUnlocked() => GlobalDataSets.TryGetDataSet<DS_CollectChallengeGlobalPersistent>(out var challenge)
        && challenge.IsChallengeRunning;
}
