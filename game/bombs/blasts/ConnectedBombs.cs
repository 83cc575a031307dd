namespace Blastrix;

/// <summary>Waits for its explode event, and shortly after its own blast triggers the bombs that are linked to it.</summary>
public class ConnectedBombState : EventTriggeredBombExplosionState
{
    [Authored] DSGetter<DS_ConnectedBomb> _connectedBombDataset = new();
    [Authored] DSGetter<GlobalConnectedBombsDataset> _globalConnectedBombsDataset = DSGetter<GlobalConnectedBombsDataset>.SingleGlobal();
    [Authored] float _explosionDelay = 0.5f;
    bool _isCleared;

    SignalingList<IActor, IActor> Waiting => _globalConnectedBombsDataset.Required.ConnectedBombs;

    protected override void OnEnter()
    {
        base.OnEnter();
        _connectedBombDataset.GetDataSet(Actor);
        _globalConnectedBombsDataset.GetDataSet(Actor);
        Waiting.Add(Actor);
        _isCleared = false;
        UsableItem.onExploded += OnExploded;
        UntilExit(() => UsableItem.onExploded -= OnExploded);
    }

    protected override void OnExit()
    {
        base.OnExit();
        LeaveWaiting();
        // The bomb is pooled: its links must not carry over into its next use.
        _connectedBombDataset.Required.ConnectedBombs.Clear();
    }

    void OnExploded(ExplosionSignalArgs explosion)
    {
        if (_isCleared) return;
        LeaveWaiting();
        if (_connectedBombDataset.Required.ConnectedBombs.Count == 0) FinishIfNot();
        else _routine = StartRoutine(SetOffNeighbours(_connectedBombDataset.Required.ConnectedBombs));
    }

    IEnumerator SetOffNeighbours(List<IActor> neighbours)
    {
        // Keep the bomb active during the delay, which outlasts its own blast.
        UsableItem.ComponentsWorkingOnExplosion.Add(this);
        Waiting.onRemove += Forget;
        try
        {
            yield return Wait.Seconds(_explosionDelay);
            foreach (var bomb in neighbours.ToArray())
                if (neighbours.Contains(bomb)) _explodeSignal.TryRaise(bomb);
        }
        finally
        {
            Waiting.onRemove -= Forget;
            neighbours.Clear();
            UsableItem.ComponentsWorkingOnExplosion.Remove(this);
        }
        FinishIfNot();

        // A neighbour that is removed during the delay is pooled and may already be in use elsewhere.
        void Forget(SignalingList<IActor, IActor> waiting, IActor removed) => neighbours.Remove(removed);
    }

    void LeaveWaiting()
    {
        if (_isCleared) return;
        Waiting.Remove(Actor);
        _isCleared = true;
    }
}

/// <summary>
/// Links chain bombs that are close to each other. The radius of the newer bomb decides.
/// </summary>
public class State_GlobalConnectedBombs : MonoStateComponent
{
    [Authored, Resolved] DSGetter<GlobalConnectedBombsDataset> _globalConnectedBombs = DSGetter<GlobalConnectedBombsDataset>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        _globalConnectedBombs.Required.ConnectedBombs.onAdd += Link;
        UntilExit(() => _globalConnectedBombs.Required.ConnectedBombs.onAdd -= Link);
        _globalConnectedBombs.Required.ConnectedBombs.onRemove += Unlink;
        UntilExit(() => _globalConnectedBombs.Required.ConnectedBombs.onRemove -= Unlink);
        GameModeEventProvider.onGameModeEnded += RemoveWaiting;
        UntilExit(() => GameModeEventProvider.onGameModeEnded -= RemoveWaiting);
    }

    /// <summary>The pool outlives the map: without this, a waiting bomb would show up in the next one.</summary>
    void RemoveWaiting()
    {
        foreach (var bomb in _globalConnectedBombs.Required.ConnectedBombs.ToArray()) bomb.StopIfNot();
    }

    static void Link(SignalingList<IActor, IActor> waiting, IActor added)
    {
        var place = added.MovementTransform.Position;
        var links = added.GetDataSet<DS_ConnectedBomb>();
        var reach = added.GetService<IBlastrixBombExplodeService>().GetCalculatedRadius(place) * links.ConnectionRadiusMultiplier;
        foreach (var bomb in waiting)
        {
            if (bomb == added || Vector3.Distance(bomb.MovementTransform.Position, place) >= reach) continue;
            AddOnce(bomb.GetDataSet<DS_ConnectedBomb>().ConnectedBombs, added);
            AddOnce(links.ConnectedBombs, bomb);
        }
    }

    static void AddOnce(List<IActor> bombs, IActor bomb)
    {
        if (!bombs.Contains(bomb)) bombs.Add(bomb);
    }

    static void Unlink(SignalingList<IActor, IActor> waiting, IActor removed)
    {
        foreach (var bomb in removed.GetDataSet<DS_ConnectedBomb>().ConnectedBombs)
            bomb.GetDataSet<DS_ConnectedBomb>().ConnectedBombs.Remove(removed);
    }
}

/// <summary>
/// A button that triggers the first chain bomb. It is shown on request, until it is clicked or no bomb is waiting any more.
/// </summary>
public abstract class ExplodeConnectedBombsButtonState : MonoStateComponent
{
    [Authored, Resolved]
    DSGetter<GlobalConnectedBombsDataset> _connectedBombsDataset = DSGetter<GlobalConnectedBombsDataset>.SingleGlobal();
    [Authored] EventField _showExplodeConnectedButton = new();
    [Authored] EventField _explodeBombEvent = new();

    protected abstract Button ExplodeConnectedBombsButton { get; }
    SignalingList<IActor, IActor> Waiting => _connectedBombsDataset.Required.ConnectedBombs;

    protected override void OnEnter()
    {
        base.OnEnter();
        ExplodeConnectedBombsButton.sceneObject.SetActive(false);
        RegisterToEventField(_showExplodeConnectedButton, OnShowRequested);
        ExplodeConnectedBombsButton.Clicked += OnClicked;
        UntilExit(() => ExplodeConnectedBombsButton.Clicked -= OnClicked);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Hide();
    }

    void OnShowRequested(EventArgs eventArgs)
    {
        if (Waiting.Count == 0 || ExplodeConnectedBombsButton.sceneObject.ActiveSelf) return;
        Waiting.onRemove += OnBombRemoved;
        ExplodeConnectedBombsButton.sceneObject.SetActive(true);
    }

    void OnClicked()
    {
        if (Waiting.Count > 0) _explodeBombEvent.Raise(Waiting[0]);
        Hide();
    }

    void OnBombRemoved(SignalingList<IActor, IActor> waiting, IActor removed)
    {
        if (waiting.Count == 0) Hide();
    }

    void Hide()
    {
        if (!ExplodeConnectedBombsButton.sceneObject.ActiveSelf) return;
        Waiting.onRemove -= OnBombRemoved;
        ExplodeConnectedBombsButton.sceneObject.SetActive(false);
    }
}

/// <summary>Controls a detonator button that is not part of the HUD.</summary>
[Toolkit]
public class State_ControlExplodeConnectedBombsButton : ExplodeConnectedBombsButtonState
{
    [Authored] Button _explodeConnectedBombsButton;

    protected override Button ExplodeConnectedBombsButton => _explodeConnectedBombsButton;
}

/// <summary>A bomb that triggers its neighbours.</summary>
public class DS_ConnectedBomb : DataSet
{
    public List<IActor> ConnectedBombs { get; } = [];
    /// <summary>The range in which it links neighbours, in blast radii.</summary>
    public float ConnectionRadiusMultiplier = 2;
}

public class MNF_ConnectedBomb : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ConnectedBomb> _connectedBombDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _connectedBombDataset.InstallField(actor);
}

/// <summary>All chain bombs that are waiting to explode.</summary>
public class GlobalConnectedBombsDataset : DataSet
{
    public SignalingList<IActor> ConnectedBombs { get; } = new();
}

public class GlobalConnectedBombsManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<GlobalConnectedBombsDataset> _connectedBombsDataset = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _connectedBombsDataset.InstallField(actor);
        GlobalDataSets.SetDataSet(_connectedBombsDataset.DataSet);
    }
}
