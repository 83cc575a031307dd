namespace Blastrix;

/// <summary>
/// Selects a special bomb that the player gets during a run, after it has been presented, and says so. As long as there are other bombs to
/// throw, it only says which keys choose the new one: who digs on would waste it.
/// </summary>
public class State_InGameMarketSetSelectedBomb : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IInventory> _inventoryData = new();
    [Authored] EventField<string> _textNotificationEvent = new();
    DS_Blastrix _blastrix = null!;
    ItemRepresentationList _bombs = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _blastrix = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        _bombs = DS_PlayerLogic.GlobalSingle.ArmoryItems;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var bomb in _bombs.KeyDictionary.Keys) _inventoryData.Required.RegisterItemChange(bomb, OnItemCountChanged);
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        foreach (var bomb in _bombs.KeyDictionary.Keys) _inventoryData.Required.UnregisterItemChange(bomb, OnItemCountChanged);
    }

    void OnItemCountChanged(string itemKey, int oldCount, int newCount)
    {
        if (newCount > oldCount && _bombs.KeyDictionary.TryGetValue(itemKey, out var bomb)) StartRoutine(SelectOnceSeen(bomb));
    }

    IEnumerator SelectOnceSeen(ItemKeyProvider bomb)
    {
        // Wait until a bomb from a chest has been taken over by its presentation.
        yield return Wait.Frame;
        while (FindFlights.IsHeldBack(bomb)) yield return Wait.Frame;
        if (_blastrix.SelectedBombKey?.GetCountInDefaultInventory() > 0)
        {
            if (_blastrix.SelectedBombKey != bomb && _blastrix.SelectedBombKeys.Contains(bomb))
                _textNotificationEvent.Raise(Actor, bomb.GetItemName()
                    + ": choose it <keys>with Tab and its number</keys><mouse>in the bag, beside the red bomb</mouse>");
            yield break;
        }
        // Changing the launcher would end its bomb, which may be the one that has just dug this item up.
        if (_blastrix.ActiveUsableInstance?.UserActor?.TryGetDataSet<DS_BlastrixUsableItemLauncher>() is not null) yield break;
        if (_blastrix.SelectedBombKeys.Contains(bomb) && _blastrix.TrySetSelectedBombKey(bomb))
            _textNotificationEvent.Raise(Actor, $"Your next blast: {bomb.GetItemName()}");
    }
}

/// <summary>Shows a lock on a bomb in the run's inventory that cannot be used at the moment.</summary>
public class State_InGameInventoryBombDisplay : ItemKeyOwnerBaseState
{
    [Authored] SceneObject _notAllowedSceneObject;
    [Authored] Transform _lockIconTransform;
    [Authored] Button _button;

    protected override void OnEnter()
    {
        base.OnEnter();
        var isLocked = !GlobalDataSets.GetOrAddDataset<DS_BlastrixUsageModificationZones>()
            .IsCapableOfUsing(BRIXPlayerHelper_Blastrix.MovementTransform.Position.XY(), _itemKeyDataset.Value);
        _notAllowedSceneObject.SetActive(isLocked);
        if (isLocked) _button.Clicked += OnClicked;
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _button.Clicked -= OnClicked;
    }

    void OnClicked() => _lockIconTransform.PunchRotation(new(0, 0, 20), 0.25f, vibrato: 17, elasticity: 0.5f);
}
