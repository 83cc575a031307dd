namespace Blastrix;

/// <summary>The button for going home. Shows a hint when there are no bombs left.</summary>
public class State_RebaseButton : MonoStateComponent
{
    static readonly Wait _restockCheck = Wait.Seconds(0.3f);

    [Authored] EventField _rebaseRequested = new();
    [Authored] Button _rebaseButton;
    [Authored] Animator _outOfBombAnimator;
    [Authored] SceneObject _outOfBombNotification;
    IInventory _inventory = null!;
    DS_Blastrix _blastrix = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _inventory = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IInventory>();
        _blastrix = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _rebaseButton.Clicked += OnRebaseButton;
        UntilExit(() => _rebaseButton.Clicked -= OnRebaseButton);
        ShowHint(false);
        if (!HasAnyUsableBomb()) StartRoutine(HintUntilRestocked());
        _blastrix.onBlastrixUsedUsableItem += OnBlastrixUsedBomb;
        UntilExit(() => _blastrix.onBlastrixUsedUsableItem -= OnBlastrixUsedBomb);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        ShowHint(false);
    }

    public bool HasAnyUsableBomb()
    {
        foreach (var bomb in _blastrix.SelectedBombKeys)
            if (_inventory.GetItemCount(bomb) > 0) return true;
        return false;
    }

    void OnBlastrixUsedBomb(BlastrixUseBombRequestArgs args)
    {
        if (args.UsedBombItemKeyProvider is { } bomb && _inventory.GetItemCount(bomb) == 0
            && bomb.GetDataSet<DS_BlastrixUsableItem>().ConsumeOnUse && !HasAnyUsableBomb()) StartRoutine(HintUntilRestocked());
    }

    // The last blast can still free more bombs.
    IEnumerator HintUntilRestocked()
    {
        ShowHint(true);
        while (!HasAnyUsableBomb()) yield return _restockCheck;
        ShowHint(false);
    }

    void OnRebaseButton() => _rebaseRequested.Raise(Actor);

    void ShowHint(bool isShown)
    {
        _outOfBombAnimator.enabled = isShown;
        _outOfBombNotification.SetActive(isShown);
    }
}
