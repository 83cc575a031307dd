/*
 * Drives a panel's opening, opened, closing and closed looks with tween clips. The panel data
 * reacts to the hooks of its base class by asking a switcher to play the matching clip, and the
 * switcher stops all four players first, so two clips never compete. Only the opening and closing
 * clips report back: their end calls the base class's Checkout methods, which finish the
 * transition. The switcher is created when the data is initialized, so no hook that plays or stops
 * a clip may run earlier.
 */
namespace Norvane;

/// <summary>A panel animated by one tween clip player for each status.</summary>
public class TweenClipToggleableActor : CommandedPanelActor<DS_TweenClipToggleable>;

/// <summary>Panel data with a player for each status. An animated transition needs its player, or it never completes.</summary>
public class DS_TweenClipToggleable : DS_ToggleableBaseImplementation
{
    [Authored] TweenClipPlayer? _openingAnimator;
    [Authored] TweenClipPlayer? _openedAnimator;
    [Authored] TweenClipPlayer? _closingAnimator;
    [Authored] TweenClipPlayer? _closedAnimator;
    TweenClipToggleableDataAnimatorSwitcher _animatorSwitcher = null!;

    /// <summary>
    /// Assign the players before the data is initialized, because the switcher receives its own
    /// references at that point.
    /// </summary>
    public TweenClipPlayer? OpeningAnimator { get => _openingAnimator; set => _openingAnimator = value; }
    public TweenClipPlayer? OpenedAnimator { get => _openedAnimator; set => _openedAnimator = value; }
    public TweenClipPlayer? ClosingAnimator { get => _closingAnimator; set => _closingAnimator = value; }
    public TweenClipPlayer? ClosedAnimator { get => _closedAnimator; set => _closedAnimator = value; }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        // Must come before any status change, since the hooks below use the switcher without a
        // null check.
        _animatorSwitcher = new(_openingAnimator, _openedAnimator, _closingAnimator, _closedAnimator);
    }

    protected override void OnBeforeChangingStatusToOpening()
    {
        base.OnBeforeChangingStatusToOpening();
        // Stops a clip that is still running, such as a closing one, before the status changes, so
        // it does not animate the panel any further.
        KillAllAnimators();
    }

    protected override void ExecuteAnimatedOpening() => _animatorSwitcher.PlayOpeningAnimator(CheckoutOpeningFinished);
    /// <summary>
    /// Opened and closed are resting states with no transition left to finish, so no callback is
    /// passed.
    /// </summary>
    protected override void OnExecuteOpenedView() => _animatorSwitcher.PlayOpenedAnimator(null);
    protected override void ExecuteAnimatedClosing() => _animatorSwitcher.PlayClosingAnimator(CheckoutClosingFinished);
    protected override void OnExecuteClosedView() => _animatorSwitcher.PlayClosedAnimator(null);
    protected override void OnExecuteToggleableStopView() => KillAllAnimators();

    void KillAllAnimators() => _animatorSwitcher.StopAll();
}

/// <summary>Plays one of a panel's four players at a time. If that player is missing, the callback is never called.</summary>
public class TweenClipToggleableDataAnimatorSwitcher(
    TweenClipPlayer? openingAnimator, TweenClipPlayer? openedAnimator, TweenClipPlayer? closingAnimator, TweenClipPlayer? closedAnimator)
{
    public TweenClipPlayer? OpeningAnimator { get; set; } = openingAnimator;
    public TweenClipPlayer? OpenedAnimator { get; set; } = openedAnimator;
    public TweenClipPlayer? ClosingAnimator { get; set; } = closingAnimator;
    public TweenClipPlayer? ClosedAnimator { get; set; } = closedAnimator;

    public void PlayOpeningAnimator(Action? onFinished) => Play(OpeningAnimator, onFinished);
    public void PlayOpenedAnimator(Action? onFinished) => Play(OpenedAnimator, onFinished);
    public void PlayClosingAnimator(Action? onFinished) => Play(ClosingAnimator, onFinished);
    public void PlayClosedAnimator(Action? onFinished) => Play(ClosedAnimator, onFinished);

    public void StopAll()
    {
        // Skips missing players, so a panel may have fewer than four.
        foreach (var player in (ReadOnlySpan<TweenClipPlayer?>)[OpeningAnimator, OpenedAnimator, ClosingAnimator, ClosedAnimator])
            if (player.IsAlive()) player.Stop();
    }

    void Play(TweenClipPlayer? player, Action? onFinished)
    {
        // Stops the requested player too, so playing the same status again starts from a stopped
        // player. If the requested player is missing, the others still stop.
        StopAll();
        if (player.IsAlive()) player.Play(onFinished);
    }
}
