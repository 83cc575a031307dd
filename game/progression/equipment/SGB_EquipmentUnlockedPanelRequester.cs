namespace Blastrix;

/// <summary>Opens the panel for a piece of equipment when it is unlocked or when a sequence requests it.</summary>
public class SGB_EquipmentUnlockedPanelRequester : AmbrelGameModeBehaviour
{
    [Authored] AsyncEventField<ItemKeyProvider> _unlockPanelShowRequested = new();
    /// <summary>The first matching pair is used.</summary>
    [Authored] EquipmentPanelPair[] _equipmentPanelPairs = [];
    DS_UnlockedEquipments? _unlockedEquipments;

    public override void OnGameModeStart(bool wasRunning)
    {
        base.OnGameModeStart(wasRunning);
        if (_unlockedEquipments is not null) return;
        _unlockedEquipments = GlobalDataSets.GetDataSet<DS_UnlockedEquipments>();
        _unlockedEquipments.OnNewEquipmentUnlocked += OnNewEquipmentUnlocked;
        _unlockPanelShowRequested.TryRegisterEvent(null, OnShowRequested, "Equipment Unlocked Panel");
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _unlockedEquipments?.OnNewEquipmentUnlocked -= OnNewEquipmentUnlocked;
        _unlockPanelShowRequested.TryUnregisterEvent(null);
    }

    void OnNewEquipmentUnlocked(string minimizedKey)
    {
        foreach (var pair in _equipmentPanelPairs.Where(pair => pair.ShowPanelOnUnlock))
        {
            if (pair.Items.FirstOrDefault(item => item.MinimizedKey == minimizedKey) is not { } unlocked) continue;
            StartRoutine(ShowAfterDelay(pair, unlocked));
            return;
        }
    }

    IEnumerator ShowAfterDelay(EquipmentPanelPair pair, ItemKeyProvider item)
    {
        if (pair.Delay > 0) yield return Wait.Seconds(pair.Delay);
        UnlockedPanelShowing.Begin(pair.PanelKey, item, this, onEnded: null);
    }

    void OnShowRequested(IEventContext? context, ItemKeyProvider item)
    {
        if (_equipmentPanelPairs.FirstOrDefault(pair => pair.Items.Contains(item)) is not { PanelKey: var panelKey })
        {
            _unlockPanelShowRequested.FinishOperation();
            return;
        }
        Log.Info($"Preparing panel for unlocked equipment: {item.MinimizedKey} with panel key: {panelKey.ID}");
        UnlockedPanelShowing.Begin(panelKey, item, this, _unlockPanelShowRequested.FinishOperation);
    }

    /// <summary>A panel, and the item or list of items that it is for.</summary>
    public class EquipmentPanelPair
    {
        public ItemKeyProvider? AbilityKey;
        public ItemRepresentationList? RepresentationList;
        public GenericKey PanelKey;
        /// <summary>In seconds, from the unlock to the panel.</summary>
        public float Delay;
        public bool ShowPanelOnUnlock = true;

        public IEnumerable<ItemKeyProvider> Items =>
            (RepresentationList?.KeyDictionary ?? []).Values.Append(AbilityKey).OfType<ItemKeyProvider>();
    }
}
