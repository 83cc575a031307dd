namespace Blastrix;

/// <summary>Explains the fire modes at the start of a run from the surface, after the player has used special bombs.</summary>
public class Tutorial_BombToggle : PausingHint
{
    const float Delay = 1.5f, GreatestDepth = 10;

    /// <summary>The button is not visible at the base, so the hint waits until a run starts.</summary>
    [Authored] EventField _playerReleased = new();
    [Authored] GenericKey _bombToggleTutorialPanelKey;
    [Authored] GenericKey _inGamePanelKey;

    protected override string TutorialName => "BombToggle_Base";
    protected override GenericKey PanelKey => _bombToggleTutorialPanelKey;
    protected override bool IsCompleted
    {
        get => Progress.BombToggleTutorialCompleted;
        set => Progress.BombToggleTutorialCompleted = value;
    }

    protected override void Listen() => _playerReleased.Register(this, OnPlayerReleased);
    protected override void StopListening() => _playerReleased.Unregister(this, OnPlayerReleased);

    void OnPlayerReleased(EventArgs args)
    {
        if (!CanShow || Progress.SpecialBombStage != SpecialBombTutorialStage.Completed) return;
        if (BRIXPlayerHelper_Blastrix.MovementTransform.Position.Y <= -GreatestDepth) return;
        Log.Info("Bomb Toggle Tutorial");
        Preload();
        StartRoutine(MainRoutine(Delay, BombCounter, _ => { }));
    }

    Transform? BombCounter() =>
        GlobalServices.GetService<IToggleableProvideService>().GetToggleableIfPrepared(_inGamePanelKey.ID, out var hud)
            ? hud.GetDataSet<DS_InGamePanel>().AmmoCounterFocusTransform
            : null;
}

public class BombToggleTutorialPanel : PausingHintPanel
{
    [Authored] SceneObject _infoText;

    protected override string TutorialName => "BombToggle_Panel";

    protected override IEnumerator Tutorial()
    {
        _infoText.SetActive(true);
        yield return WaitForButtonClick();
    }
}
