namespace Blastrix;

/// <summary>Places more ore nearby and gives the player a few bombs, to show that bombs run out.</summary>
public class Tutorial_OutOfBomb : OutOfBombsStage
{
    const int Bombs = 20;
    const float SmallestScale = 0.1f, PopSeconds = 0.75f;

    [Authored] GenericKey _outOfBombPanelKey;
    [Authored] Actor[] _otherMines = [];
    [Authored] float _outOfBombPanelDelay = 1;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Teach());
    }

    protected override void OnExit()
    {
        foreach (var mine in _otherMines) Stop(mine);
        base.OnExit();
    }

    IEnumerator Teach()
    {
        if (!BrixGameStateProvider.IsPlayerReleased)
        {
            yield return UntilInRun;
            yield return Wait.Frame; // the run first fills up the bombs
        }
        Register("OutOfBomb_Base");
        DefaultPlayerInventory.SetItemCount(DefaultBomb, Bombs, saveImmediately: false);
        foreach (var mine in _otherMines)
        {
            Begin(mine);
            mine.transform.LocalScale = new(SmallestScale);
            mine.transform.ScaleTo(1, PopSeconds).Eased(Ease.OutBack);
        }
        yield return ShowWhenOutOfBombs(_outOfBombPanelKey, _outOfBombPanelDelay, Unregister);
    }
}

/// <summary>Tells the player that there are no bombs left. Its button starts the next stage.</summary>
public class State_OutOfBombPanel : LessonPanelState
{
    const string TutorialName = "OutOfBomb_Panel";

    [Authored] float _panelOpenDelay = 1;
    [Authored] Button _okayButton;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Stage != InitialTutorialStage.OutOfBomb) return;
        Register(TutorialName);
        CloseWith(_okayButton, () => Advance(InitialTutorialStage.OutOfBomb, InitialTutorialStage.Rebase));
        StartRoutine(Open());
    }

    IEnumerator Open()
    {
        yield return UntilOutOfBombs;
        yield return Wait.Seconds(_panelOpenDelay);
        DS_Tutorial.GlobalSingle.NotifyTutorialFocusStarted(TutorialName);
        ToggleableRequestProvider.OpenToggleable(Actor.ActorID);
    }
}
