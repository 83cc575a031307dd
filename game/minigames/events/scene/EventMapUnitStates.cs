namespace Blastrix;

/// <summary>Gives the player's shell and upgrade levels to the unit of an event.</summary>
public class State_SyncEventMapPlayerInventory : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IInventory> _playerInventory = new();
    [Authored, Resolved] DSGetter<InventoryData> _globalInventory = DSGetter<InventoryData>.SingleGlobal();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _repKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<string> _selectedSkin = DSVarGetter<string>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _shellItemKey = new();
    [Authored] ItemRepresentationList _attributeList;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_repKeeper.Required.KnownItemKeys.TryGetValue(_selectedSkin.Value ?? "", out var skin)) _shellItemKey.Value = skin;
        _attributeList.InitializeDictionaries();
        foreach (var attribute in _attributeList.KeyDictionary.Values)
            _playerInventory.Required.SetItemCount(attribute, _globalInventory.Required.GetItemCount(attribute), saveImmediately: false);
        FinishIfNot();
    }
}

/// <summary>Sets fixed upgrade levels for the unit of an event.</summary>
public class State_EventMapSetBlastrixUpgradeLevel : MonoStateComponent
{
    public class Pack
    {
        public UpgradeKeyGetter UpgradeKeyGetter;
        public int UpgradeLevel;
    }

    [Authored, Resolved] DSGetter<IInventory> _blastrixInventory = new();
    [Authored] Pack[] _upgradePacks = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var pack in _upgradePacks)
            _blastrixInventory.Required.SetItemCount(pack.UpgradeKeyGetter.GetDataSet(Actor)!, pack.UpgradeLevel, saveImmediately: false);
        FinishIfNot();
    }
}

/// <summary>
/// Makes the ground exactly as hard as the player can dig, so that an event is the same at every level, and a rival with more Power has an
/// advantage.
/// </summary>
public class State_EventGroundFollowsPower : MonoStateComponent
{
    protected override void OnEnter()
    {
        base.OnEnter();
        DS_MapLoad.GlobalSingle.ActiveMapItem!.MovePressureTo(NumericAttributeGetter.GetAttributeValue(BRIXPlayerHelper_Upgrade.PowerKey));
        FinishIfNot();
    }
}
