namespace Blastrix;

/// <summary>Keeps parts of the HUD from a new player until they have been taught. It runs after the HUD has started them.</summary>
public abstract class HudLessonState : FirstRunState
{
    [Authored, Resolved] DSGetter<DS_InGamePanel> _inGamePanel = new();

    protected DS_InGamePanel Hud => _inGamePanel.Required;

    protected void HideButtons()
    {
        Stop(Hud.RebaseButtonActor!);
        Stop(Hud.InventoryButtonActor!);
    }

    protected void Show(Actor part)
    {
        part.sceneObject.SetActive(true);
        if (!part.IsRunning) Actor.StartTransientUsedActor(part);
    }
}

/// <summary>No buttons at first, and no bomb count until the first unit is found.</summary>
public class State_InGamePanel_MoveAndDigTutorial : HudLessonState
{
    [Authored, Resolved] DSVarGetter<string> _selectedSkin = DSVarGetter<string>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Stage != InitialTutorialStage.MoveAndDig) return;
        HideButtons();
        Stop(Hud.BombCountDisplayActor!);
        Register("MoveAndDig_InGamePanel");
        StartRoutine(ShowCountLater());
    }

    IEnumerator ShowCountLater()
    {
        var firstUnit = DS_Tutorial.GlobalSingle.DefaultBlastrix!.Key;
        yield return Wait.Until(() => _selectedSkin.Value == firstUnit || Progress.FirstBlastrixCollected);
        Show(Hud.BombCountDisplayActor!);
        yield return Wait.Until(() => Progress.FirstBlastrixCollected);
        Unregister();
    }
}

/// <summary>No way home and no bag until the bombs have run out.</summary>
public class State_InGamePanel_OutOfBombTutorial : HudLessonState
{
    /// <summary>Locked meanwhile: two curious clicks would switch the bombs off.</summary>
    [Authored] Button _fireModeButton;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Stage > InitialTutorialStage.OutOfBomb) return;
        HideButtons();
        SetFireModeLocked(true);
        UntilExit(() => SetFireModeLocked(false));
        WatchStage(stage =>
        {
            if (stage <= InitialTutorialStage.OutOfBomb) return;
            Show(Hud.RebaseButtonActor!);
            Show(Hud.InventoryButtonActor!);
            SetFireModeLocked(false);
        });
    }

    void SetFireModeLocked(bool isLocked)
    {
        if (!_fireModeButton.IsAlive()) return;
        _fireModeButton.enabled = !isLocked;
        _fireModeButton.KeyCap!.sceneObject.SetActive(!isLocked);
    }
}

/// <summary>Shows the way home when the last default bomb is gone.</summary>
public class State_InGamePanel_RebaseTutorial : HudLessonState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        if (Stage > InitialTutorialStage.Rebase) return;
        HideButtons();
        StartRoutine(ShowWayHome());
    }

    IEnumerator ShowWayHome()
    {
        yield return Wait.Until(() => Stage > InitialTutorialStage.Rebase
            || Progress.FirstBlastrixCollected && DefaultPlayerInventory.GetItemCount(DefaultBomb) < 1);
        Show(Hud.RebaseButtonActor!);
    }
}
