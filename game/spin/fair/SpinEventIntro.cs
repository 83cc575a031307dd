/*
 * Introduces the fair on the first visit. State_SpinIntro sets the flag for being at the fair,
 * hands out the free tickets, waits for the machine and the base, and shows the panel; when the
 * panel closes, it stores that the introduction was seen and points to the spin button and then to
 * the eject button. During the free spins it blocks the start of a run through DS_ReleaseLogic.
 * Panel_SpinIntro reveals its pages one by one and closes itself after the last. Leaving the state
 * takes back focus, block and flag, whatever step it has reached.
 */
namespace Blastrix;

/// <summary>The buttons of the fair's panel to which the introduction points.</summary>
public class DS_SpinEventPanel : DataSet
{
    public Button SpinButton, EjectButton;
}

public class MNF_SpinEventPanel : TemplateSingleDataManifest<DS_SpinEventPanel>;

/// <summary>
/// Records that the player is at the fair. On the first visit, it gives free tickets and introduces the fair: first the machine, until the
/// tickets are used up, and then the way into the ground.
/// </summary>
public class State_SpinIntro : MonoStateComponent
{
    const float SecondsToFocus = 0.1f;

    [Authored] EventField<FocusPanelRequestArgs> _focusPanelRequest = new();
    [Authored] EventField _endFocus = new();
    [Authored] GenericKey _introPanelKey;
    readonly PanelHold _panel;
    DS_SpinEventGlobal _spinEventGlobal = null!;
    DS_SpinEventGlobalPersistent _spinEventGlobalPersistent = null!;
    bool _isFocused;

    public State_SpinIntro() => _panel = new(this);

    protected override void OnEnter()
    {
        base.OnEnter();
        _spinEventGlobal = DS_SpinEventGlobal.GlobalSingle;
        _spinEventGlobalPersistent = DS_SpinEventGlobalPersistent.GlobalSingle;
        // Set before the early return, as it applies to later visits too.
        _spinEventGlobal.IsPlayerOnSpinMap = true;
        if (_spinEventGlobalPersistent.HasSeenSpinEventIntro.Value) return;
        // Sets the count and does not add to it: a player who left before closing the panel gets
        // the same number again, not twice as many.
        DefaultPlayerInventory.SetItemCount(_spinEventGlobal.SpinEventTicketItemKey, _spinEventGlobal.InitialFreeSpinCount, false);
        StartRoutine(WaitUntilBaseAndSpawnIntroPanel());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _panel.Release();
        EndFocus();
        Block(false);
        _spinEventGlobal.IsPlayerOnSpinMap = false;
    }

    IEnumerator WaitUntilBaseAndSpawnIntroPanel()
    {
        while (!DataSetRegistry<DS_Spin>.TryGetGlobalData(out _) || BrixGameStateProvider.GameState != BlastrixGameState.Base)
            yield return Wait.Frame;
        Log.Info("Player in Base - Preparing Intro Panel");
        _panel.Show(_introPanelKey, onDone: OnIntroPanelClosed);
    }

    void OnIntroPanelClosed()
    {
        // A close that comes after the exit must neither count as seen nor start the focus.
        if (!IsRunning) return;
        _spinEventGlobalPersistent.HasSeenSpinEventIntro.Value = true;
        Log.Info("Intro Panel Closed");
        StartRoutine(FocusToReleaseButton());
    }

    IEnumerator FocusToReleaseButton()
    {
        yield return Wait.Seconds(SecondsToFocus);
        if (!DataSetRegistry<DS_Spin>.TryGetGlobalData(out var spin)) yield break;
        var buttons = spin.Actor!.GetDataSet<DS_SpinEventPanel>();
        Block(true);
        // The total rises when a spin starts. With 3 free spins, the first loop below ends as the
        // third begins, so the second loop waits for its reels before the block is lifted.
        Focus(buttons.SpinButton);
        while (_spinEventGlobalPersistent.SpinEventTotalSpinCount.Value < _spinEventGlobal.InitialFreeSpinCount) yield return Wait.Frame;
        while (spin.IsSpinning) yield return Wait.Frame; // the last free spin counts from its start
        yield return Wait.Frame;
        EndFocus();
        Block(false);
        yield return Wait.Frame;
        Focus(buttons.EjectButton);
        while (BrixGameStateProvider.PlayerInBase) yield return Wait.Frame;
        EndFocus();
    }

    void Focus(Button button)
    {
        _focusPanelRequest.Raise(Actor, new(button.transform, ((RectTransform)button.transform).Size, () => _isFocused = false));
        _isFocused = true;
    }

    void EndFocus()
    {
        // If the callback has already cleared the flag, this focus is over, and raising the event
        // could end one that others asked for.
        if (_isFocused) _endFocus.Raise(Actor);
        _isFocused = false;
    }

    void Block(bool blocks)
    {
        if (!DataSetRegistry<DS_ReleaseLogic>.TryGetGlobalData(out var release)) return;
        if (blocks) release.Blocking.Add(this);
        else release.Blocking.Remove(this);
    }
}

/// <summary>Explains the fair with one page after another.</summary>
public class Panel_SpinIntro : QAToggleableActor
{
    const float HintDistance = 100, FadeSeconds = 0.5f;

    [Authored] List<SceneObject> _mainLoopDisplayObjects = [];
    /// <summary>Covers the whole panel.</summary>
    [Authored] Button _closeMainLoopButton;
    [Authored] Label _tapToContinueText;
    /// <summary>
    /// The number of pages already revealed, and thus the index of the next one.
    /// </summary>
    int _mainLoopDisplayIndex;

    protected override void OnBegin()
    {
        base.OnBegin();
        _closeMainLoopButton.Clicked += OnCloseMain;
        StartRoutine(IntroContentRoutine());
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        _closeMainLoopButton.Clicked -= OnCloseMain;
    }

    IEnumerator IntroContentRoutine()
    {
        _mainLoopDisplayIndex = 0;
        foreach (var page in _mainLoopDisplayObjects) page.SetActive(false);
        SetTapToContinue(false);
        yield return Wait.Seconds(1);
        yield return RevealPage();
    }

    IEnumerator RevealPage()
    {
        // The button stays off for the second that a page takes, so a quick tap cannot start
        // another reveal.
        SetTapToContinue(false);
        _mainLoopDisplayObjects[_mainLoopDisplayIndex++].SetActive(true);
        yield return Wait.Seconds(1);
        SetTapToContinue(true);
    }

    void OnCloseMain()
    {
        // With 3 pages, the taps after the first and the second reveal the next one; the tap after
        // the third closes the panel.
        if (_mainLoopDisplayIndex < _mainLoopDisplayObjects.Count) StartRoutine(RevealPage());
        else GetDataSet<DS_IToggleable>().CloseIfNot(default);
    }

    void SetTapToContinue(bool isEnabled)
    {
        if (isEnabled)
        {
            // Needs a revealed page, hence the - 1. The label goes 100 units below the middle of
            // the page's lower edge; when switched off, it fades where it is.
            var page = (RectTransform)_mainLoopDisplayObjects[_mainLoopDisplayIndex - 1].transform;
            _tapToContinueText.transform.Position = page.TransformPoint(new(page.Rect.Center.X, page.Rect.Min.Y, 0))
                - new Vector3(0, HintDistance, 0);
        }
        _tapToContinueText.FadeTo(isEnabled ? 1 : 0, FadeSeconds);
        _closeMainLoopButton.IsInteractable = isEnabled;
    }
}
