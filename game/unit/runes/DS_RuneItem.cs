namespace Blastrix;

/// <summary>A rune's display data, and its effects while it is in a slot.</summary>
public class DS_RuneItem : DataSet
{
    public string Description = "";
    public LoadableReferenceHandlerSceneObject IconBlueprint = new();
    /// <summary>The <see cref="RuneActor"/> that runs on the unit.</summary>
    public SceneObject UsedBlueprint;
    /// <summary>An optional preview video.</summary>
    public LoadableReferenceHandlerVideoClip VideoClip = new();
    public AttributeModificationTarget[] AttributeTargets = [];
}

public class DS_RuneItem_Climber : DS_RuneItem
{
    public float VerticalMovementSpeedAddition;
    /// <summary>In degrees.</summary>
    public float RayAngleAddition;

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<DS_RuneItem>(context);
    }
}

public class SOContext_Rune : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<StringVar> _runeName = new();
    [Authored] DSInstaller<DS_ItemIconGetter> _iconGetter = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _brixObtainedItem = new();
    [Authored] DSInstaller<DS_ItemValue> _itemValue = new();
    [Authored] DSInstaller<DS_RuneItem> _rune = new();
    [Authored] DSInstaller<DS_LockedItem> _lockedItem = new();

    public override IDataSetInstaller[] GetInstallers() => [_runeName, _iconGetter, _brixObtainedItem, _itemValue, _rune, _lockedItem];
}

public class SOContext_Rune_Climber : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<StringVar> _runeName = new();
    [Authored] DSInstaller<DS_ItemIconGetter> _iconGetter = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _brixObtainedItem = new();
    [Authored] DSInstaller<DS_ItemValue> _itemValue = new();
    [Authored] DSInstaller<DS_LockedItem> _lockedItem = new();
    [Authored] DSInstaller<DS_ItemBoxContainedLock> _depthUnlockedItem = new();
    [Authored] DSInstaller<DS_RuneItem_Climber> _rune = new();

    public override IDataSetInstaller[] GetInstallers() =>
        [_runeName, _iconGetter, _brixObtainedItem, _itemValue, _rune, _lockedItem, _depthUnlockedItem];
}
