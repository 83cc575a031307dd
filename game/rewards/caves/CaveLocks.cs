namespace Blastrix;

/// <summary>
/// Base class for a cave's lock, which uses the shared button <typeparamref name="TButton"/>. Without that button, it stays locked.
/// </summary>
public abstract class HiddenCaveLock<TButton> : ActorMonoService<IHiddenCaveLock>, IHiddenCaveLock
    where TButton : class, IHiddenRewardCaveButton
{
    bool _showRequested;

    protected Action? OnCollected { get; private set; }
    protected override bool BeginOnActorInitialize => true;
    protected override IHiddenCaveLock Service => this;

    public override void OnServiceBegin() { }
    public override void OnServiceStop() { }

    public void ShowButton(Action onCollected)
    {
        OnCollected = onCollected;
        if (!GlobalServices.TryGetService<TButton>(out var button)) return;
        Show(button);
        _showRequested = true;
    }

    public void HideButton()
    {
        if (_showRequested && GlobalServices.TryGetService<TButton>(out var button)) button.Hide();
        _showRequested = false;
    }

    public void OnCaveCollected() { }

    /// <summary>Shows the button again, unless the unit has left in the meantime.</summary>
    protected void ShowButtonAgain()
    {
        if (_showRequested && GlobalServices.TryGetService<TButton>(out var button)) Show(button);
    }

    protected abstract void Show(TButton button);
}

/// <summary>Costs one of an item.</summary>
public class ACS_HiddenCaveLockWithItemKey : HiddenCaveLock<IHiddenRewardCaveButtonWithItemKey>
{
    [Authored] ItemKeyProvider _requiredItemKey;

    protected override void Show(IHiddenRewardCaveButtonWithItemKey button) => button.Show(transform, _requiredItemKey, OnCollected!);
}

/// <summary>Costs an ad or a ticket.</summary>
public class ACS_HiddenCaveLockWithRewardedVideo : HiddenCaveLock<IHiddenRewardCaveButtonWithRV>
{
    protected override void Show(IHiddenRewardCaveButtonWithRV button) => button.Show(transform, OnCollected!);
}

/// <summary>Opens when the player has completed a panel, such as a puzzle.</summary>
public class ACS_HiddenCaveLockWithPanel : HiddenCaveLock<IHiddenRewardCaveButtonWithPanel>
{
    [Authored] GenericKey _panelKey;
    [Authored] EventField _panelCompleted = new();

    public override void OnServiceStop()
    {
        StopWaiting();
        HideButton();
    }

    protected override void Show(IHiddenRewardCaveButtonWithPanel button) => button.Show(transform, OnClicked);

    void OnClicked()
    {
        if (!GlobalServices.TryGetService<IGameStateDependentPanelProvideService>(out var panels)) return;
        if (GlobalServices.TryGetService<IHiddenRewardCaveButtonWithPanel>(out var button)) button.Hide();
        StopWaiting();
        _panelCompleted.Register(Actor, OnPanelCompleted);
        panels.PreparePanel(_panelKey, OnPanelPrepared, _ => StopWaiting(), alsoOpen: true);
    }

    void OnPanelPrepared(IActor panel)
    {
        if (IsActiveAndEnabled) StartRoutine(WaitUntilClosed(panel));
    }

    // Other caves use the same panel. If it is closed without success, a later success does not count for this cave.
    IEnumerator WaitUntilClosed(IActor panel)
    {
        var toggleable = panel.GetDataSet<DS_IToggleable>();
        while (panel.IsAlive() && !toggleable.IsOpeningOrOpened) yield return Wait.Frame;
        while (panel.IsAlive() && toggleable.IsOpeningOrOpened) yield return Wait.Frame;
        StopWaiting();
        ShowButtonAgain();
    }

    void OnPanelCompleted(EventArgs args)
    {
        StopWaiting();
        HideButton();
        OnCollected?.Invoke();
    }

    void StopWaiting()
    {
        _panelCompleted.Unregister(Actor, OnPanelCompleted);
        StopAllRoutines();
    }
}
