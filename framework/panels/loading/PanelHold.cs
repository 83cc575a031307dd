namespace Norvane;

/// <summary>
/// One requester's reference to a loadable panel, for code that must not wait forever. It always calls back, even if the panel fails to
/// load or is destroyed, so a missing panel never blocks a sequence. A new request replaces the previous one. Call <see cref="Release"/> on
/// exit.
/// </summary>
public sealed class PanelHold(EngineObject requester)
{
    /// <summary>Loading takes a frame or two, so the timeout only matters for an ID without a panel.</summary>
    static readonly Wait _timeout = Wait.RealSeconds(3);

    IToggleableProvideService? _provider;
    string _id = "";
    Action<IActor>? _onPrepared;
    /// <summary>Called if the panel is removed while the requester still waits for something.</summary>
    Action? _onLost;
    DS_IToggleable? _shown;
    Routine? _waiting;
    bool _isPreparing;

    /// <summary>Null until the panel is prepared, and again after its release.</summary>
    public IActor? Panel { get; private set; }

    /// <summary>Loads the panel and keeps it until <see cref="Release"/>. Calls one of the two callbacks, once.</summary>
    public void Prepare(GenericKey key, Action<IActor>? onPrepared = null, Action? onFailed = null)
    {
        // If the same panel is requested again, keep it loaded.
        if (_id != key.ID) Release();
        else StopListening();

        (_id, _onPrepared, _onLost, _isPreparing) = (key.ID, onPrepared, onFailed, true);
        _provider = GlobalServices.GetService<IToggleableProvideService>();
        _provider.OnToggleablePreparedStatusChanged += OnPreparedStatusChanged;
        _waiting = StaticUpdater.StartStaticRoutine(GiveUpLater());
        _provider.PrepareToggleable(_id, requester, OnPrepared);
    }

    /// <summary>Loads the panel, opens it a frame later, and releases it when it has closed.</summary>
    /// <param name="fill">Sets the panel's data just before it opens.</param>
    /// <param name="onDone">Called once: when the panel starts to close, or if it cannot be shown.</param>
    public void Show(GenericKey key, Action<IActor>? fill = null, Action? onDone = null) => Prepare(key, panel =>
    {
        _onLost = onDone;
        _waiting = StaticUpdater.StartStaticRoutine(OpenNextFrame(panel, fill));
    }, onDone);

    /// <summary>Releases the panel without calling back, and closes it if <see cref="Show"/> has opened it.</summary>
    public void Release()
    {
        var (held, heldID, opened) = (_provider, _id, _shown);
        StopListening();
        (_provider, Panel) = (null, null);
        opened?.CloseIfNot(default);
        // A listener to the closing event may have requested the panel again.
        if (_provider is null || _id != heldID) held?.ReleaseToggleable(heldID, requester, OnPrepared);
    }

    void StopListening()
    {
        StaticUpdater.StopStaticRoutine(_waiting);
        _provider?.OnToggleablePreparedStatusChanged -= OnPreparedStatusChanged;
        _shown?.onBeginClosing -= OnBeginClosing;
        _shown?.onClosed -= OnClosed;
        (_onPrepared, _onLost, _shown, _isPreparing) = (null, null, null, false);
    }

    IEnumerator GiveUpLater()
    {
        yield return _timeout;
        Log.Error($"The panel {_id} did not load in time and is skipped. Declare it with a LoadablePanelKey.", requester);
        GiveUp();
    }

    void GiveUp()
    {
        var lost = _onLost;
        Release();
        lost?.Invoke();
    }

    void OnPrepared(IActor panel)
    {
        // If the panel was requested twice during one load, ignore the second callback.
        if (!_isPreparing) return;
        StaticUpdater.StopStaticRoutine(_waiting);
        var prepared = _onPrepared;
        (Panel, _onPrepared, _onLost, _isPreparing) = (panel, null, null, false);
        prepared?.Invoke(panel);
    }

    void OnPreparedStatusChanged(string panelID, bool isPrepared)
    {
        if (panelID == _id && !isPrepared) GiveUp();
    }

    IEnumerator OpenNextFrame(IActor panel, Action<IActor>? fill)
    {
        yield return Wait.Frame;
        try { Open(panel, fill); }
        catch (Exception error)
        {
            Log.Exception(error, requester);
            GiveUp();
        }
    }

    void Open(IActor panel, Action<IActor>? fill)
    {
        var toggleable = panel.GetDataSet<DS_IToggleable>();
        // The panel may still be closing from the last time. Its states must end before the data changes.
        if (toggleable is DS_ToggleableBaseImplementation { IsClosing: true } closing) closing.CheckoutClosingFinished();
        fill?.Invoke(panel);

        _shown = toggleable;
        toggleable.onBeginClosing += OnBeginClosing;
        toggleable.onClosed += OnClosed;
        ToggleableRequestProvider.OpenToggleable(_id);
        if (_shown != toggleable || toggleable.IsVisible) return;
        Log.Error($"The panel {_id} did not open and is skipped. Its group must be running.", requester);
        GiveUp();
    }

    void OnBeginClosing(DS_IToggleable panel)
    {
        var done = _onLost;
        _onLost = null;
        done?.Invoke();
    }

    void OnClosed(DS_IToggleable panel) => GiveUp();
}
