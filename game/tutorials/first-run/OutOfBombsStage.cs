namespace Blastrix;

/// <summary>Base class for stages that show a panel when the default bombs are gone.</summary>
public abstract class OutOfBombsStage : FirstRunState
{
    static readonly Wait _reopenInterval = Wait.Seconds(1);

    /// <summary>Visible while there are bombs to use.</summary>
    [Authored] SceneObject _advice;
    readonly PanelHold _panel;

    protected OutOfBombsStage() => _panel = new(this);

    protected override void OnEnter()
    {
        base.OnEnter();
        BrixGameStateProvider.onPlayerInPreBaseChanged += OnGoingHome;
        UntilExit(() => BrixGameStateProvider.onPlayerInPreBaseChanged -= OnGoingHome);
    }

    protected override void OnExit()
    {
        Hide(_advice);
        if (_panel.Panel.IsAlive()) _panel.Panel.GetDataSet<DS_IToggleable>().CloseIfNot(default);
        Guard.Run(_panel.Release, this);
        base.OnExit();
    }

    /// <summary>Only the panel's button continues the tutorial, so the panel is opened again if something else has closed it.</summary>
    protected IEnumerator ShowWhenOutOfBombs(GenericKey panelKey, float delay, Action? onShown = null)
    {
        _panel.Prepare(panelKey);
        _advice.SetActive(DefaultPlayerInventory.GetItemCount(DefaultBomb) > 0);
        yield return UntilOutOfBombs;
        _advice.SetActive(false);
        yield return Wait.Until(() => _panel.Panel is not null);
        yield return Wait.Seconds(delay);
        onShown?.Invoke();
        while (_panel.Panel is { } prepared)
        {
            if (!prepared.GetDataSet<DS_IToggleable>().IsVisible) ToggleableRequestProvider.OpenToggleable(panelKey);
            yield return _reopenInterval;
        }
    }

    // The player may press the HUD's button before a panel opens, or lose the unit. The base's tutorials follow in any case.
    void OnGoingHome(bool isGoingHome)
    {
        if (isGoingHome) Progress.InitialStage = InitialTutorialStage.SellAll;
    }
}
