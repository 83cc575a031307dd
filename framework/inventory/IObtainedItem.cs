namespace Norvane;

/// <summary>Provides the displays for an item that the player has just received, alone or together with others.</summary>
/// <remarks>Every request gets one callback, with null if the item has no display or it cannot be loaded.</remarks>
public interface IObtainedItem : IDataSet
{
    /// <param name="requestID">The kind of panel that makes the request.</param>
    /// <param name="requester">The blueprint stays loaded until this object releases it.</param>
    void RequestSingleDisplayedBlueprint(string requestID, EngineObject requester, Action<IObtainedItem, SceneObject?>? onGetBlueprint);
    void ReleaseSingleDisplayedBlueprint(EngineObject requester, Action<IObtainedItem, SceneObject?>? onGetRegisteredCallback);

    void RequestObtainedSummaryPanelDisplayBlueprint(
        string requestID, EngineObject requester, Action<IObtainedItem, SceneObject?>? onGetBlueprint);
    void ReleaseObtainedSummaryPanelDisplayBlueprint(EngineObject requester, Action<IObtainedItem, SceneObject?>? onGetRegisteredCallback);
}

/// <summary>Displays that are referenced directly, so there is nothing to load or release.</summary>
[Toolkit]
public class DS_ObtainedItem : DataSet, IObtainedItem
{
    public SceneObject? SingleDisplayedBlueprint;
    public SceneObject? AllObtainedItemsTogetherDisplayedBlueprint;

    public void RequestSingleDisplayedBlueprint(
        string requestID, EngineObject requester, Action<IObtainedItem, SceneObject?>? onGetBlueprint) =>
        onGetBlueprint?.Invoke(this, SingleDisplayedBlueprint);

    public void RequestObtainedSummaryPanelDisplayBlueprint(
        string requestID, EngineObject requester, Action<IObtainedItem, SceneObject?>? onGetBlueprint) =>
        onGetBlueprint?.Invoke(this, AllObtainedItemsTogetherDisplayedBlueprint);

    public void ReleaseSingleDisplayedBlueprint(EngineObject requester, Action<IObtainedItem, SceneObject?>? onGetRegisteredCallback) { }

    public void ReleaseObtainedSummaryPanelDisplayBlueprint(
        EngineObject requester, Action<IObtainedItem, SceneObject?>? onGetRegisteredCallback)
    { }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IObtainedItem>(context);
    }
}

[Toolkit]
public class SOContext_ObtainedItem : SODataSetContext
{
    [Authored] DSInstaller<RefVar<Sprite>> _icon = new();
    [Authored] DSInstaller<DS_ItemIconGetter> _iconGetter = new();
    [Authored] DSInstaller<RefVar<string>> _name = new();
    [Authored] DSInstaller<DS_ObtainedItem> _obtainedItem = new();

    protected override IDataSetInstaller[] GetInstallers() => [_icon, _iconGetter, _name, _obtainedItem];
}
