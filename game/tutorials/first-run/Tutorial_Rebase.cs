namespace Blastrix;

/// <summary>Shows how to go home when the bombs are gone.</summary>
public class Tutorial_Rebase : OutOfBombsStage
{
    [Authored] GenericKey _rebaseTutorialPanelKey;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Teach());
    }

    IEnumerator Teach()
    {
        yield return UntilInRun;
        Register("Rebase_Base");
        yield return ShowWhenOutOfBombs(_rebaseTutorialPanelKey, delay: 0);
    }
}

/// <summary>Its button sends the unit home.</summary>
public class State_RebaseTutorialPanel : LessonPanelState
{
    [Authored] EventField _rebaseRequest = new();
    [Authored] Button _rebaseButton;

    protected override void OnEnter()
    {
        base.OnEnter();
        Register("Rebase_Panel", focusOnScreen: true);
        CloseWith(_rebaseButton, GoHome);
    }

    void GoHome()
    {
        var panel = Actor; // the next stage releases it
        Advance(InitialTutorialStage.Rebase, InitialTutorialStage.SellAll);
        _rebaseRequest.Raise(panel);
    }
}
