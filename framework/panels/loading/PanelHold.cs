namespace Norvane;

/// <summary>
/// One requester's hold on a loadable panel, for code that somebody waits for. It always answers, also when the panel fails to
/// load or is destroyed, so a missing panel never stalls a sequence. A new request replaces the last one. Call <see cref="Release"/>
/// on exit.
/// </summary>
public sealed class PanelHold(EngineObject requester)
{
    /// <summary>Loads take a frame or two; this only runs out for an ID that nobody provides.</summary>
    static readonly Wait timeout = Wait.RealSeconds(3);

    IToggleableProvideService? provider;
    string id = "";
    Action<IActor>? onPrepared;
    /// <summary>Called when the panel goes while the requester still waits for something.</summary>
    Action? onLost;
    DS_IToggleable? shown;
    Routine? waiting;

    /// <summary>Null until the panel is prepared, and again after its release.</summary>
    public IActor? Panel { get; private set; }

    /// <summary>Loads the panel and holds it until <see cref="Release"/>. Calls one of the two callbacks, once.</summary>
    public void Prepare(GenericKey key, Action<IActor>? onPrepared = null, Action? onFailed = null)
    {
        // A panel that is asked for again stays loaded.
        if (id != key.ID) Release();
        else StopListening();

        (id, this.onPrepared, onLost) = (key.ID, onPrepared, onFailed);
        provider = GlobalServices.GetService<IToggleableProvideService>();
        provider.OnToggleablePreparedStatusChanged += OnPreparedStatusChanged;
        waiting = StaticUpdater.StartStaticRoutine(GiveUpLater());
        provider.PrepareToggleable(id, requester, OnPrepared);
    }

    /// <summary>Loads the panel, opens it a frame later, and releases it when it has closed.</summary>
    /// <param name="fill">Hands the panel its data just before it opens.</param>
    /// <param name="onDone">Called once: when the panel begins to close, or when it cannot be shown.</param>
    public void Show(GenericKey key, Action<IActor>? fill = null, Action? onDone = null) => Prepare(key, panel =>
    {
        onLost = onDone;
        waiting = StaticUpdater.StartStaticRoutine(OpenNextFrame(panel, fill));
    }, onDone);

    /// <summary>Lets go without calling back, and closes the panel if <see cref="Show"/> opened it.</summary>
    public void Release()
    {
        var (held, heldID, opened) = (provider, id, shown);
        StopListening();
        (provider, Panel) = (null, null);
        opened?.CloseIfNot(default);
        // A listener of the close may have asked for the panel again.
        if (provider is null || id != heldID) held?.ReleaseToggleable(heldID, requester, OnPrepared);
    }

    void StopListening()
    {
        StaticUpdater.StopStaticRoutine(waiting);
        provider?.OnToggleablePreparedStatusChanged -= OnPreparedStatusChanged;
        shown?.onBeginClosing -= OnBeginClosing;
        shown?.onClosed -= OnClosed;
        (onPrepared, onLost, shown) = (null, null, null);
    }

    IEnumerator GiveUpLater()
    {
        yield return timeout;
        Log.Error($"The panel {id} did not load in time and is skipped. Declare it with a LoadablePanelKey.", requester);
        GiveUp();
    }

    void GiveUp()
    {
        var lost = onLost;
        Release();
        lost?.Invoke();
    }

    void OnPrepared(IActor panel)
    {
        var prepared = onPrepared;
        // Asked for twice during one load: the second answer has nobody to tell.
        if (prepared is null && Panel == panel) return;
        StaticUpdater.StopStaticRoutine(waiting);
        (Panel, onPrepared, onLost) = (panel, null, null);
        prepared?.Invoke(panel);
    }

    void OnPreparedStatusChanged(string panelID, bool isPrepared)
    {
        if (panelID == id && !isPrepared) GiveUp();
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

        shown = toggleable;
        toggleable.onBeginClosing += OnBeginClosing;
        toggleable.onClosed += OnClosed;
        ToggleableRequestProvider.OpenToggleable(id);
        if (shown != toggleable || toggleable.IsVisible) return;
        Log.Error($"The panel {id} did not open and is skipped. Its group must be running.", requester);
        GiveUp();
    }

    void OnBeginClosing(DS_IToggleable panel)
    {
        var done = onLost;
        onLost = null;
        done?.Invoke();
    }

    void OnClosed(DS_IToggleable panel) => GiveUp();
}
