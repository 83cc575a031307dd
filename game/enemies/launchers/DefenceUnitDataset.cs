namespace Blastrix;

/// <summary>The blueprints that make up a defence unit.</summary>
public class DefenceUnitDataset : DataSet
{
    public SceneObject LauncherSceneObject;
    public SceneObject MissileSceneObject;
    public SceneObject ModelSceneObject;
    /// <summary>For displaying the unit outside a run.</summary>
    public SceneObject? LabSceneObject, DisplaySceneObject;
}

/// <summary>For defence units whose number of missiles depends on their level.</summary>
[Toolkit]
public class UpgradableDefenceUnitDataset : DataSet
{
    public int InitialMissileCount;
    public AnimationCurve MissileCountLevelCurve = new();
}

/// <summary>The item of a defence unit.</summary>
public class ItemContext_DefenceUnit : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<StringVar> _itemName = new();
    [Authored] DSInstaller<DS_ItemIconGetter> _iconGetter = new();
    [Authored] DSInstaller<DefenceUnitDataset> _defenceUnit = new();

    public override IDataSetInstaller[] GetInstallers() => [_itemName, _iconGetter, _defenceUnit];
}

/// <summary>Gives a launcher the model of its defence-unit item. The model's barrels become the launcher's spawn points.</summary>
public class SetLauncherModelInstanceFromItemKeyState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<LauncherDataset> _launcherDataset = new();
    [Authored, Resolved] DSGetter<LauncherModelInstanceDataset> _modelInstanceDataset = new();

    protected override void OnExit()
    {
        base.OnExit();
        Evaluate(null);
    }

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        var (launcher, worn) = (_launcherDataset.Required, _modelInstanceDataset.Required);
        if (worn.LauncherModelInstance.IsAlive()) worn.LauncherModelInstance.StopIfNot();
        (worn.ModelDataset, worn.LauncherModelInstance) = (null, null);
        // If the change of item also replaces this launcher, the platform has just stopped it.
        if (itemKey is null || !IsRunning) return;

        var model = GOPool!.Retrieve(itemKey.GetDataSet<DefenceUnitDataset>().ModelSceneObject)!.GetComponent<IActor>()!;
        model.InitializeIfNot();
        model.UserActor = Actor;
        model.transform.SetParent(Actor.MovementTransform, keepWorldPose: false);
        model.transform.ResetLocalPosRot();

        var parts = model.GetDataSet<LauncherModelDataset>();
        launcher.DirectionTransform = parts.RotatingTransform;
        (worn.ModelDataset, worn.LauncherModelInstance) = (parts, model);
        launcher.SpawnPositions = Array.ConvertAll(parts.BarrelPacks, static barrel => barrel.SpawnPosition);
        // The new model may have fewer barrels.
        if (launcher.LastUsedSpawnPositionIndex >= launcher.SpawnPositions.Length) launcher.LastUsedSpawnPositionIndex = 0;
        model.BeginIfNot();
    }
}

/// <summary>Sets the launcher's missile to that of its defence-unit item.</summary>
public class SetLauncherUsedBlueprintFromItemKeyState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<LauncherDataset> _launcherDataset = new();

    protected override void Evaluate(ItemKeyProvider? itemKey) =>
        _launcherDataset.Required.MissileBlueprint = itemKey?.GetDataSet<DefenceUnitDataset>().MissileSceneObject;
}
