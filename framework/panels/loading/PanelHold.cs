namespace Norvane;

/// <summary>
/// One requester's hold on a loadable panel, for code that somebody waits for. It always answers, also when the panel fails to
/// load or is destroyed, so a missing panel never stalls a sequence. A new request replaces the last one. Call <see cref="Release"/>
/// on exit.
/// </summary>
public sealed class PanelHold(EngineObject requester)
{
    /// <summary>Loads take a frame or two; this only runs out for an ID that nobody provides.</summary>
    static readonly Wait _timeout = Wait.RealSeconds(3);

    IToggleableProvideService? _provider;
    string _id = "";
    Action<IActor>? _onPrepared;
    /// <summary>Called when the panel goes while the requester still waits for something.</summary>
    Action? _onLost;
    DS_IToggleable? _shown;
    Routine? _waiting;

    /// <summary>Null until the panel is prepared, and again after its release.</summary>
    public IActor? Panel { get; private set; }

    /// <summary>Loads the panel and holds it until <see cref="Release"/>. Calls one of the two callbacks, once.</summary>
    public void Prepare(GenericKey key, Action<IActor>? onPrepared = null, Action? onFailed = null)
    {
        // A panel that is asked for again stays loaded.
        if (_id != key.ID) Release();
        else StopListening();

        (_id, _onPrepared, _onLost) = (key.ID, onPrepared, onFailed);
        _provider = GlobalServices.GetService<IToggleableProvideService>();
        _provider.OnToggleablePreparedStatusChanged += OnPreparedStatusChanged;
        _waiting = StaticUpdater.StartStaticRoutine(GiveUpLater());
        _provider.PrepareToggleable(_id, requester, OnPrepared);
    }

    /// <summary>Loads the panel, opens it a frame later, and releases it when it has closed.</summary>
    /// <param name="fill">Hands the panel its data just before it opens.</param>
    /// <param name="onDone">Called once: when the panel begins to close, or when it cannot be shown.</param>
    public void Show(GenericKey key, Action<IActor>? fill = null, Action? onDone = null) => Prepare(key, panel =>
    {
        _onLost = onDone;
        _waiting = StaticUpdater.StartStaticRoutine(OpenNextFrame(panel, fill));
    }, onDone);

    /// <summary>Lets go without calling back, and closes the panel if <see cref="Show"/> opened it.</summary>
    public void Release()
    {
        var (held, heldID, opened) = (_provider, _id, _shown);
        StopListening();
        (_provider, Panel) = (null, null);
        opened?.CloseIfNot(default);
        // A listener of the close may have asked for the panel again.
        if (_provider is null || _id != heldID) held?.ReleaseToggleable(heldID, requester, OnPrepared);
    }

    void StopListening()
    {
        StaticUpdater.StopStaticRoutine(_waiting);
        _provider?.OnToggleablePreparedStatusChanged -= OnPreparedStatusChanged;
        _shown?.onBeginClosing -= OnBeginClosing;
        _shown?.onClosed -= OnClosed;
        (_onPrepared, _onLost, _shown) = (null, null, null);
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
        var prepared = _onPrepared;
        // Asked for twice during one load: the second answer has nobody to tell.
        if (prepared is null && Panel == panel) return;
        StaticUpdater.StopStaticRoutine(_waiting);
        (Panel, _onPrepared, _onLost) = (panel, null, null);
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
        // The last showing may still be closing; its states must end before they see the new data.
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
