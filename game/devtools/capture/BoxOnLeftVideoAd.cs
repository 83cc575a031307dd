/*
 * Plays the scene as one asynchronous task, started on enabling and cancelled on disabling through
 * the token that every wait receives. Play prepares the run and weakens the unit, then moves on
 * with Space: the first press shows the notification, and the second swaps the box for bombs and
 * opens the level-up panel. ShowLevelUp runs the ending, where another press closes the panel.
 */
namespace Blastrix.VideoAd;

/// <summary>
/// A sequence of its own: the unit is too weak to dig, until the box beside it turns into triple bombs and a level-up. Space gives the
/// cues.
/// </summary>
public class BoxOnLeftVideoAd : Component
{
    const float StrongPower = 1000, LevelUpSeconds = 5;

    [Authored] EventField<CameraRigImpulseArgs> _impulseEvent = new();
    [Authored] ItemKeyProvider _tripleBombKey;
    [Authored] SceneObject _box;
    [Authored] Actor? _textNotification;
    [Authored] SceneObject _levelUpVFX;
    [Authored] SwitchToBlastrixVideoAd _defaultSkinSwitcher;
    [Authored] GenericKey _levelUpPanelKey;
    [Authored] float _canNotDigPower;
    CancellationTokenSource? _cancellation;

    static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;

    protected override void WhenEnabled()
    {
        _cancellation = _cancellation.RefreshToken();
        Play(_cancellation.Token).Forget(this);
    }

    protected override void WhenDisabled()
    {
        _textNotification?.StopIfNot();
        // Play stops at its next wait, so no later step of the scene runs.
        _cancellation = _cancellation.CancelAndDispose();
    }

    async Task Play(CancellationToken end)
    {
        await Wait.Frame.For(end);
        while (!GameModeStatusProvider.IsGameModeRunning) await Wait.Frame.For(end);
        var runes = GlobalServices.GetService<IRuneSlotController>();
        for (var slot = 0; slot < runes.SlotCount; slot++) runes.SetRuneAtSlot(slot, null);
        while (!BrixGameStateProvider.IsPlayerReleased) await Wait.Frame.For(end);
        // Lets three more frames pass after the release before the unit's attributes are touched.
        for (var frame = 0; frame < 3; frame++) await Wait.Frame.For(end);

        var power = Unit.GetDataSet<IBlastrixAttributeProvider>().PowerAttribute!;
        power.Current = _canNotDigPower;
        await Pressed(end);
        // WasPressed stays true for the whole frame. Without this wait, the same press would also
        // satisfy the next Pressed.
        await Wait.Frame.For(end);
        ActivateTextNotification();
        await Pressed(end);
        TakeBox();
        // Keeps the press that took the box from closing the panel at once in ShowLevelUp.
        await Wait.Frame.For(end);
        Unit.GetDataSet<DS_BlastrixSkinOwner>().ActiveSkinInstance?.GetDataSet<DS_BlastrixSkin>().Status =
            ShellVisualPartsStatus.SnappedToMax;
        ToggleableRequestProvider.OpenToggleable(_levelUpPanelKey);
        _textNotification?.sceneObject.SetActive(false);
        _textNotification?.StopIfNot();
        // Replaces the weak power from the beginning, so the unit has its new strength as the
        // effect appears.
        power.Current = StrongPower;
        _impulseEvent.Raise(null, new(2));
        _levelUpVFX.SetActive(true);
        await ShowLevelUp(end);
    }

    static async Task Pressed(CancellationToken end)
    {
        while (!Keyboard.WasPressed(Key.Space)) await Wait.Frame.For(end);
    }

    void ActivateTextNotification()
    {
        // The notification is optional; without it the first press only moves the scene on.
        if (_textNotification is null) return;
        _textNotification.sceneObject.SetActive(true);
        _textNotification.InitializeIfNot();
        _textNotification.BeginIfNot();
    }

    void TakeBox()
    {
        _defaultSkinSwitcher.Play();
        // The bombs are in the inventory before they become the selected kind.
        DefaultPlayerInventory.AddItem(_tripleBombKey, 10, saveImmediately: false);
        Unit.GetDataSet<DS_Blastrix>().SelectedBombKey = _tripleBombKey;
        _box.SetActive(false);
    }

    async Task ShowLevelUp(CancellationToken end)
    {
        var isPanelOpen = true;
        // Counts game time up to five seconds, whether or not the panel is closed. Without a
        // press, the panel is still open when the loop ends.
        for (var time = 0f; time < LevelUpSeconds; time += Clock.Delta)
        {
            // Set anew each frame so that the effect follows the unit, with a z lower by 0.1.
            _levelUpVFX.transform.Position = Unit.MovementTransform.Position - new Vector3(0, 0, 0.1f);
            if (isPanelOpen && Keyboard.WasPressed(Key.Space))
            {
                ToggleableRequestProvider.CloseToggleable(_levelUpPanelKey);
                isPanelOpen = false;
            }
            await Wait.Frame.For(end);
        }
    }
}
