/*
 * Holds what reward panels need to present an item, and hands out its display blueprints on
 * request. A request picks one of three loadable references, records the callback for that
 * reference and requester, and starts the load; a release looks the callback up again and cancels
 * it. The two context classes at the end install this data together with an icon and a name.
 */
namespace Blastrix;

public enum ObtainedItemType
{
    /// <summary>
    /// The numbers follow the position, from Weapon = 0 and Bomb = 1, so inserting a name in the
    /// middle changes the value of those after it.
    /// </summary>
    Weapon, Bomb, Gold, Fuel, Ticket, Blastrix, Creature, Gear, Tool, Chest, Key, InfiniteToken, GearSlot, UpgradeItem
}

/// <summary>The displays of an item in reward panels, loaded while a panel needs them.</summary>
public class DS_BrixObtainedItem : DataSet, IObtainedItem
{
    public string Description = "";
    public LoadableReferenceHandlerSceneObject AllObtainedItemsTogetherDisplayedLoadable = new();
    public LoadableReferenceHandlerSceneObject ChestObtainedPanelLoadable = new();
    public LoadableReferenceHandlerSceneObject InGameObtainedLoadable = new();
    public ObtainedItemType ObtainedItemType;
    /// <summary>
    /// Request wraps the caller's callback in a new delegate, so that delegate is kept here for the
    /// release, which has to pass the same one.
    /// </summary>
    readonly Dictionary<(LoadableReferenceHandlerSceneObject, EngineObject), Action<SceneObject?>> _answers = [];

    /// <summary>
    /// An ID other than the two named here gets the display used for showing all items together.
    /// </summary>
    public virtual void RequestSingleDisplayedBlueprint(string requestID, EngineObject requester,
        Action<IObtainedItem, SceneObject?>? onGetBlueprint) => Request(requestID switch
        {
            "Chest" => ChestObtainedPanelLoadable,
            "InGameObtained" => InGameObtainedLoadable,
            _ => AllObtainedItemsTogetherDisplayedLoadable,
        }, requester, onGetBlueprint);

    public virtual void ReleaseSingleDisplayedBlueprint(EngineObject requester,
        Action<IObtainedItem, SceneObject?>? onGetRegisteredCallback)
    {
        // The caller does not say which display it requested, so all three are tried; those
        // without a recorded request are skipped. The callback passed in is not used, because the
        // recorded one is released.
        Release(AllObtainedItemsTogetherDisplayedLoadable, requester);
        Release(ChestObtainedPanelLoadable, requester);
        Release(InGameObtainedLoadable, requester);
    }

    /// <summary>
    /// The request ID has no influence here: the summary panel gets the same display for every ID.
    /// </summary>
    public virtual void RequestObtainedSummaryPanelDisplayBlueprint(string requestID, EngineObject requester,
        Action<IObtainedItem, SceneObject?>? onGetBlueprint) =>
        Request(AllObtainedItemsTogetherDisplayedLoadable, requester, onGetBlueprint);

    public virtual void ReleaseObtainedSummaryPanelDisplayBlueprint(EngineObject requester,
        Action<IObtainedItem, SceneObject?>? onGetRegisteredCallback) =>
            Release(AllObtainedItemsTogetherDisplayedLoadable, requester);

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IObtainedItem>(context);
    }

    // Several panels can request the same display. Each needs its own callback, so that it can cancel it.
    void Request(LoadableReferenceHandlerSceneObject look, EngineObject requester, Action<IObtainedItem, SceneObject?>? onGetBlueprint)
    {
        // Most items have no display of their own, and the panel uses its default card.
        if (look.AssetReference.RuntimeKey == "")
        {
            // The answer comes at once, before this method returns, and nothing is recorded, so a
            // later release does nothing.
            onGetBlueprint?.Invoke(this, null);
            return;
        }
        Action<SceneObject?> answer = blueprint => onGetBlueprint?.Invoke(this, blueprint);
        // Recorded before the load starts, so that a release finds it even if the answer arrives
        // immediately.
        _answers[(look, requester)] = answer;
        look.RequestAsset(requester, answer).Forget();
    }

    void Release(LoadableReferenceHandlerSceneObject look, EngineObject requester)
    {
        // Taking the entry out while reading it makes a second release harmless.
        if (_answers.Remove((look, requester), out var answer)) look.RequestRelease(requester, answer);
    }
}

/// <summary>An item with only a name, an icon and displays for reward panels.</summary>
public class SOContext_BrixObtainedItem : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<DS_ItemIconGetter> _iconGetter = new();
    [Authored] DSInstaller<RefVar<string>> _name = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _obtainedItem = new();

    /// <summary>
    /// A new installer field has to be added to this list as well.
    /// </summary>
    public override IDataSetInstaller[] GetInstallers() => [_iconGetter, _name, _obtainedItem];
}

/// <summary>The same data for an item whose key is a separate asset.</summary>
[Toolkit]
public class SOContext_BrixObtainedItemContextOnly : SODataSetContext
{
    [Authored] DSInstaller<DS_ItemIconGetter> _iconGetter = new();
    [Authored] DSInstaller<RefVar<string>> _name = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _obtainedItem = new();

    protected override IDataSetInstaller[] GetInstallers() => [_iconGetter, _name, _obtainedItem];
}
