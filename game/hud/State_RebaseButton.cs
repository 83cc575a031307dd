namespace Blastrix;

/// <summary>The button for going home. Shows a hint while there are no bombs left.</summary>
public class State_RebaseButton : MonoStateComponent
{
    static readonly Wait _betweenChecks = Wait.Seconds(0.3f);

    [Authored] EventField _rebaseRequested = new();
    [Authored] Button _rebaseButton;
    [Authored] Animator _outOfBombAnimator;
    [Authored] SceneObject _outOfBombNotification;
    IBlastrixBombBlueprintController _supply = null!;
    DS_Blastrix _blastrix = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _supply = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixBombBlueprintController>();
        _blastrix = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _rebaseButton.Clicked += OnRebaseButton;
        UntilExit(() => _rebaseButton.Clicked -= OnRebaseButton);
        StartRoutine(FollowBombs());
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
            if (_supply.HasAnother(bomb)) return true;
        return false;
    }

    // Not only after a shot: the last blast can free more bombs, and a boost can begin or end.
    IEnumerator FollowBombs()
    {
        while (true)
        {
            ShowHint(!HasAnyUsableBomb());
            yield return _betweenChecks;
        }
    }

    void OnRebaseButton() => _rebaseRequested.Raise(Actor);

    void ShowHint(bool isShown)
    {
        _outOfBombAnimator.enabled = isShown;
        _outOfBombNotification.SetActive(isShown);
    }
}
