/*
 * Chooses what the game camera draws through a shared list of requests in the global camera data.
 * The state and the panel behaviour add themselves to the list and remove themselves again, and
 * the control state sets the layer mask whenever the list changes. Requesters do not know each
 * other: the full view returns only when the last one is gone.
 */
namespace Blastrix;

/// <summary>Draws fewer layers while a panel covers the world.</summary>
public class State_BrixCameraRenderingControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BrixCamera> _brixCamera = DSGetter<DS_BrixCamera>.SingleGlobal();
    DS_BrixCamera _view = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _view = _brixCamera.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // Applied once by hand, because requests may have been added before this state was entered
        // and would raise no change now.
        FullScreenRenderingRequestingChanged(_view.FullScreenRenderingRequesting);
        _view.FullScreenRenderingRequesting.onChange += FullScreenRenderingRequestingChanged;
        UntilExit(() => _view.FullScreenRenderingRequesting.onChange -= FullScreenRenderingRequestingChanged);
    }

    /// <summary>
    /// With two open panels, closing one leaves a count of 1 and the reduced mask; closing the
    /// second brings back the in-game layers.
    /// </summary>
    void FullScreenRenderingRequestingChanged(SignalingList<INorvaneObject, INorvaneObject> requesting) =>
        _view.Camera.Layers = requesting.Count > 0 ? _view.FullScreenPanelRenderingMask : _view.InGameRenderingMask;
}

/// <summary>Marks the world as covered while it runs.</summary>
[Toolkit]
public class State_RequestFullScreenRenderingCameraLayer : MonoStateComponent
{
    [Authored] DSGetter<DS_BrixCamera> _brixCamera = DSGetter<DS_BrixCamera>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        _brixCamera.GetDataSet(Actor)!.FullScreenRenderingRequesting.Add(this);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _brixCamera.Required.FullScreenRenderingRequesting.Remove(this);
    }
}

/// <summary>Marks the world as covered while its panel is open, but not while it closes.</summary>
public class ACM_PanelRequestFullScreenRenderingCameraLayer : ActorBehaviour
{
    [Authored] DSGetter<DS_BrixCamera> _brixCamera = DSGetter<DS_BrixCamera>.SingleGlobal();
    DS_IToggleable _toggleableDataSet = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _brixCamera.GetDataSet(Actor);
        _toggleableDataSet = Actor.GetDataSet<DS_IToggleable>();
        // A panel that is already open will not raise onOpened for this behaviour, so its request
        // is made here.
        if (_toggleableDataSet.IsOpened) OnOpened(_toggleableDataSet);
        _toggleableDataSet.onOpened += OnOpened;
        _toggleableDataSet.onBeginClosing += OnBeginClosing;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _toggleableDataSet.onOpened -= OnOpened;
        _toggleableDataSet.onBeginClosing -= OnBeginClosing;
        // Withdraws the request of a panel that is still open when the behaviour stops; otherwise
        // the world would stay hidden.
        OnBeginClosing(_toggleableDataSet);
    }

    void OnOpened(DS_IToggleable panel) => _brixCamera.Required.FullScreenRenderingRequesting.Add(this);
    /// <summary>
    /// Runs when closing begins and not when it ends, so the world is already drawn behind the
    /// closing panel.
    /// </summary>
    void OnBeginClosing(DS_IToggleable panel) => _brixCamera.Required.FullScreenRenderingRequesting.Remove(this);
}
