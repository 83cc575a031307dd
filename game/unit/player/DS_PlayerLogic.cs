namespace Blastrix;

/// <summary>What the game concludes about the player's progress.</summary>
public class DS_PlayerLogic : DataSet<DS_PlayerLogic>
{
    /// <summary>Below this share of its own radius a blast tells that its bomb is too weak for the depth.</summary>
    const float LeastRadiusShare = 0.675f;
    /// <summary>The default bomb has to dig at least this wide.</summary>
    const float LeastDefaultRadius = 0.8f;

    /// <summary>All bombs that the player can have.</summary>
    public ItemRepresentationList ArmoryItems = null!;

    public bool IsUpgradeNeededExplosion(ExplosionSignalArgs explosionSignal)
    {
        if (explosionSignal.RequestingActor is not { } bomb) return false;
        if (explosionSignal.ExplosionRadius / explosionSignal.OriginalExplosionRadius < LeastRadiusShare) return true;
        return explosionSignal.ExplosionRadius < LeastDefaultRadius
            && bomb.TryGetDataSet<IVar<ItemKeyProvider>>() is { Value: { } item }
            && bomb.FinalUser.TryGetDataSet<DS_Blastrix>() is { } unit && unit.DefaultBomb == item;
    }
}

public class PlayerLogicManifest : MBDataSetManifest
{
    [Authored] DSInstaller<DS_PlayerLogic> _logicDataSet = new();

    public override void OnInstallManifestData(IActor? actor) => _logicDataSet.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_logicDataSet];
}
