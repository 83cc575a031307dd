/*
 * Runs the blast that resets the ground of the fair, from offer to payment. Standing in the
 * trigger area of Actor_SpinEventTNT shows the button, the button opens Panel_SpinEventTNTReset,
 * and a click there raises a request that comes back to the charge. The charge then fixes the
 * price and the coin count, plays the scene and settles both in PayCoins. The panel only asks for
 * a blast and takes no tickets itself.
 */
namespace Blastrix;

/// <summary>
/// The charge in the ground of the fair. It brings back the ground with all coins, and pays for some of those that were still in it.
/// </summary>
public class Actor_SpinEventTNT : Actor_BlastScene
{
    [Authored] EventField _spinEventTNTExplosionRequest = new();
    [Authored] TriggerArea2D _tntTriggerArea;
    [Authored] GenericKey _inGamePanelKey;
    [Authored] SceneObject _collectedCoinCountContainer;
    [Authored] WorldText _collectedCoinCountText;
    [Authored] AudioSource _coinCollectSound;
    [Authored] ParticleSystem _coinParticle;
    /// <summary>
    /// Both are set when a blast is accepted and stay fixed until PayCoins, so the amount shown in
    /// the scene is the amount paid.
    /// </summary>
    int _coins, _price;

    protected override string UploadID => "SpinEventTNTExplosion";

    /// <summary>
    /// Null while no button is registered, which is why the callers use a conditional call.
    /// </summary>
    static ISpinEventTNTButton? Button => GlobalDataSets.TryGetDataSet<ISpinEventTNTButton>();

    protected override void OnBegin()
    {
        base.OnBegin();
        _tntTriggerArea.onTriggerEnterEvent += OnTNTTriggerEnter;
        _tntTriggerArea.onTriggerExitEvent += OnTNTTriggerExit;
        _spinEventTNTExplosionRequest.Register(this, OnTNTExplosionRequest);
    }

    protected override void OnStop()
    {
        _tntTriggerArea.onTriggerEnterEvent -= OnTNTTriggerEnter;
        _tntTriggerArea.onTriggerExitEvent -= OnTNTTriggerExit;
        _spinEventTNTExplosionRequest.Unregister(this, OnTNTExplosionRequest);
        base.OnStop();
    }

    protected override void OnEnded()
    {
        // Undoes what PlayScene has set up. Some of it repeats the last steps of the scene, so the
        // result does not depend on how far the scene got.
        GlobalServices.GetService<IInGameInputProvider>().InputBlockers.Remove(this);
        // The panel belongs to a released player, so it stays closed if the player is no longer
        // out.
        if (BrixGameStateProvider.IsPlayerReleased) ToggleableRequestProvider.OpenToggleable(_inGamePanelKey);
        _coinParticle.Stop();
        _coinParticle.sceneObject.SetActive(false);
        _collectedCoinCountContainer.SetActive(false);
    }

    void OnTNTTriggerEnter(Collider other, IActor? actor)
    {
        // During a blast the unit can enter the area again, and the button must not offer a second
        // one.
        if (!IsPlaying) Button?.Show(transform);
    }

    void OnTNTTriggerExit(Collider other, IActor? actor) => Button?.Hide();

    void OnTNTExplosionRequest(EventArgs args)
    {
        // The player may have gone home while the tickets were torn.
        if (IsPlaying || !BrixGameStateProvider.IsPlayerReleased) return;
        Button?.Hide();
        // The price is read once, on acceptance. It is 0 if a free blast is available at that
        // moment, and later changes don't affect this blast.
        _price = Panel_SpinEventTNTReset.CurrentPrice;
        // Count before the blast, because the reset brings them all back.
        _coins = GlobalServices.GetService<ISpinEventModeSceneService>().GetNonCollectedCoinCount();
        Play(PlayScene, PayCoins).Forget();
    }

    async Task PlayScene()
    {
        // The player can neither throw bombs nor go home meanwhile.
        var input = GlobalServices.GetService<IInGameInputProvider>();
        // Paired with the Remove in OnEnded, which must use the same object.
        input.InputBlockers.Add(this);
        input.ResetInput();
        ToggleableRequestProvider.CloseToggleable(_inGamePanelKey);
        SoundAlarm();
        Hold();
        await MoveIntoCage();
        await Explode();
        await Pause(0.5f);
        _coinParticle.sceneObject.SetActive(true);
        _coinParticle.Play();
        await Pause(0.5f);
        _coinCollectSound.Play();
        await Pause(3);
        // The pauses since the explosion add up to 0.5 + 0.5 + 3 = 4 before the count appears, and
        // it then stays for 3 + 1 = 4.
        _collectedCoinCountText.Text = $"+{_coins}";
        _collectedCoinCountContainer.SetActive(true);
        await Pause(3);
        _coinParticle.Stop();
        await Pause(1);
        _collectedCoinCountContainer.SetActive(false);
        await Release();
    }

    // All of it is saved together with the new ground. The tickets are only taken here, so that a blast that was cut short costs nothing.
    void PayCoins()
    {
        // The false holds back the save, which the true in the last call makes for all changes at
        // once. That call must stay last, or changes after it would miss the save.
        DefaultPlayerInventory.RemoveItem(Panel_SpinEventTNTReset.Ticket, _price, false);
        var progress = DS_SpinEventGlobalPersistent.GlobalSingle;
        progress.SpinEventLastTNTTime.Value = Clock.LocalTime;
        progress.LastSpinTNTExplodedAttemptCount = GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelCount;
        progress.SpinEventTNTCount.Value++;
        DefaultPlayerInventory.AddItem(DS_SpinEventGlobal.GlobalSingle.SpinEventCurrencyItemKey, _coins, true);
    }
}

/// <summary>
/// Lets the charge reach the button through the global data sets, without a reference in the scene.
/// </summary>
public interface ISpinEventTNTButton : IBindableData
{
    void Show(Transform tntTransform);
    void Hide();
}

/// <summary>
/// The button above the charge. It opens the panel with the price of a blast, and returns when the panel is closed without one.
/// </summary>
public class Actor_SpinEventTNTButton : WorldButtonActor<ISpinEventTNTButton>, ISpinEventTNTButton
{
    [Authored] GenericKey _tntInfoPanelKey;
    /// <summary>Null while the unit is not beside the charge, and during a blast.</summary>
    Transform? _charge;
    Routine? _offering;

    /// <summary>
    /// Remembers the charge as well as following it, because OfferAgain needs it after the button
    /// was hidden.
    /// </summary>
    public void Show(Transform tntTransform) => FollowingButton.Activate(_charge = tntTransform);

    public void Hide()
    {
        // Clearing the charge also tells a waiting OfferAgain not to bring the button back.
        _charge = null;
        FollowingButton.Deactivate();
    }

    protected override void OnPressed()
    {
        // Only the button is hidden here. _charge stays set, so that closing the panel without a
        // blast can show it again.
        FollowingButton.Deactivate();
        GlobalServices.GetService<IGameStateDependentPanelProvideService>()
            .PreparePanel(_tntInfoPanelKey, OnPanelPrepared, null, alsoOpen: true);
    }

    void OnPanelPrepared(IActor panel)
    {
        // The panel arrives through a callback, and this actor may have stopped by then.
        if (IsRunning) this.StartCleanRoutine(OfferAgain(panel), ref _offering);
    }

    IEnumerator OfferAgain(IActor panel)
    {
        // Two waits are needed: a panel that has not begun to open may already count as closed,
        // and the second loop alone would end at once. Both loops also end if the panel is
        // destroyed.
        var toggleable = panel.GetDataSet<DS_IToggleable>();
        while (panel.IsAlive() && !toggleable.IsOpeningOrOpened) yield return Wait.Frame;
        while (panel.IsAlive() && !toggleable.IsClosed) yield return Wait.Frame;
        // After a blast request or when the unit has walked away, Hide has cleared _charge and the
        // button stays hidden.
        if (_charge.IsAlive()) FollowingButton.Activate(_charge);
    }
}

/// <summary>Offers a blast: for free once a day, otherwise for tickets.</summary>
public class Panel_SpinEventTNTReset : QAToggleableActor
{
    [Authored] EventField _tntResetRequest = new();
    [Authored] Label[] _coinCountTexts = [];
    [Authored] Label _resetTimerText, _requiredTicketText;
    [Authored] Button _resetFreeButton, _resetWithTicket;
    [Authored] SceneObject _explosionInCooldownContainer, _explosionReadyContainer;
    DS_IToggleable _toggle = null!;
    /// <summary>
    /// Guards against subscribing twice, after which one click would call its handler twice.
    /// </summary>
    bool _isListening;

    public static ItemKeyProvider Ticket => DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey;
    /// <summary>In tickets.</summary>
    public static int CurrentPrice => Fair.IsFreeTNTAvailable() ? 0 : Price;

    static ISpinEventService Fair => GlobalServices.GetService<ISpinEventService>();
    static int Price => DS_SpinEventGlobal.GlobalSingle.TNTRequiredRVTicketCount;

    protected override void OnBegin()
    {
        base.OnBegin();
        _toggle = GetDataSet<DS_IToggleable>();
        _toggle.onBeginOpening += OnPanelOpen;
        _toggle.onBeginClosing += OnPanelClose;
    }

    protected override void OnStop()
    {
        base.OnStop();
        // Covers a panel that is stopped while still open, when OnPanelClose has not run.
        Listen(false);
        StopAllRoutines();
        _toggle.onBeginOpening -= OnPanelOpen;
        _toggle.onBeginClosing -= OnPanelClose;
    }

    void OnPanelOpen(DS_IToggleable panel)
    {
        _coinCountTexts.Write(
            "+" + ((long)GlobalServices.GetService<ISpinEventModeSceneService>().GetNonCollectedCoinCount()).FormatNumber());
        // Shows the full price even while a blast is free, unlike CurrentPrice, which would give
        // 0.
        _requiredTicketText.Text = $"{Price}";
        _resetWithTicket.IsInteractable = DefaultPlayerInventory.GetItemCount(Ticket) >= Price;
        Listen(true);
        StartRoutine(TimerRoutine());
    }

    void OnPanelClose(DS_IToggleable panel)
    {
        Listen(false);
        StopAllRoutines();
    }

    void Listen(bool listens)
    {
        // Clicks, closing and stopping may each ask to stop listening, so repeated calls must do
        // nothing.
        if (_isListening == listens) return;
        _isListening = listens;
        if (listens)
        {
            _resetFreeButton.Clicked += OnResetButtonClicked;
            _resetWithTicket.Clicked += OnExplodeWithTicketClicked;
        }
        else
        {
            _resetFreeButton.Clicked -= OnResetButtonClicked;
            _resetWithTicket.Clicked -= OnExplodeWithTicketClicked;
        }
    }

    // The run is paused behind the panel.
    IEnumerator TimerRoutine()
    {
        // If a blast is already free the loop is skipped and the ready view shows at once.
        // Otherwise the clock is rewritten each real second, and the view switches by itself when
        // the wait is over.
        while (!Fair.IsFreeTNTAvailable())
        {
            ShowReady(false);
            _resetTimerText.Text = Fair.GetTNTExplosionCooldownTimeRemaining().FormatClock();
            yield return Wait.RealSeconds(1);
        }
        ShowReady(true);
    }

    void ShowReady(bool isReady)
    {
        _explosionReadyContainer.SetActive(isReady);
        _explosionInCooldownContainer.SetActive(!isReady);
    }

    /// <summary>
    /// Runs for a free click and also as the callback after the ticket animation. It doesn't say
    /// which: the charge works out the price itself when the request reaches it.
    /// </summary>
    void OnResetButtonClicked()
    {
        Listen(false);
        ToggleableRequestProvider.CloseToggleable(ActorID);
        _tntResetRequest.Raise(this);
    }

    void OnExplodeWithTicketClicked()
    {
        // A second click during the animation would pay again.
        Listen(false);
        // The animation only shows the tickets going. The request follows when it is done, and the
        // inventory changes in PayCoins.
        GlobalServices.GetService<IBlastrixOverlayUIItemAnimation>().PlayItemConsumeAnimation(Ticket, OnResetButtonClicked);
    }
}
