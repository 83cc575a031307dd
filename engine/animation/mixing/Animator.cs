namespace Engine;

/// <summary>
/// Called when clips would move the object itself. The component then moves it on its own, using the animator's velocity.
/// </summary>
public interface IAnimatorMover
{
    void WhenAnimatorMoved();
}

/// <summary>
/// Plays the states of a graph, which change by parameters that are set from code. Also applies the states of an <see
/// cref="AnimationPlayer"/> on the same object on top.
/// </summary>
/// <remarks>
/// While enabled, it writes all values that the clips of its graph animate, in every frame; while disabled, it changes nothing. Whenever
/// its object becomes active, it starts again but keeps its parameters.
/// </remarks>
public sealed class Animator : Component, IChecked
{
    internal static readonly Roll<Animator> Running = new();

    [Authored] AnimatorGraph? _graph;
    [Authored] AnimationClock _clock;

    readonly Dictionary<int, float> _values = [];
    readonly HashSet<int> _triggers = [];
    readonly List<GraphPlayer> _graphLayers = [];
    readonly List<IAnimatorMover> _movers = [];
    ClipPose? _pose;

    public AnimatorGraph? Graph
    {
        get => _graph;
        set
        {
            if (_graph == value) return;
            _graph = value;
            _graphLayers.Clear();
            Bind();
            if (IsRunning) Begin();
        }
    }

    public AnimationClock Clock { get => _clock; set => _clock = value; }

    /// <summary>The movement and rotation of the object by the playing clips, in world units and degrees per second.</summary>
    public Vector3 Velocity { get; private set; }
    public Vector3 AngularVelocity { get; private set; }

    internal AnimationPlayer? Player { get; set; }

    /// <summary>Returns a number for the parameter's name, which stays the same until the program ends.</summary>
    public static int IdOf(string parameter) => PropertyId.Of(parameter);

    public void SetBool(string parameter, bool value) => SetBool(IdOf(parameter), value);
    public void SetBool(int id, bool value) => SetFloat(id, value ? 1 : 0);
    public void SetInt(string parameter, int value) => SetFloat(IdOf(parameter), value);
    public void SetInt(int id, int value) => SetFloat(id, value);
    public void SetFloat(string parameter, float value) => SetFloat(IdOf(parameter), value);
    public void SetFloat(int id, float value) => _values[id] = value;

    /// <summary>The trigger stays set until a state change uses it.</summary>
    public void SetTrigger(string parameter) => SetTrigger(IdOf(parameter));
    public void SetTrigger(int id) => _triggers.Add(id);

    public bool GetBool(string parameter) => GetBool(IdOf(parameter));
    public bool GetBool(int id) => _triggers.Contains(id) || GetFloat(id) != 0;
    public int GetInt(string parameter) => (int)GetFloat(parameter);
    public float GetFloat(string parameter) => GetFloat(IdOf(parameter));
    public float GetFloat(int id) => _values.GetValueOrDefault(id);

    internal void TakeTrigger(int id) => _triggers.Remove(id);

    /// <summary>Returns the name of the current state of a layer.</summary>
    public string StateOf(int layer = 0) => layer < LayersOfGraph().Count ? _graphLayers[layer].StateName : "";

    /// <summary>Switches to a state of the graph immediately and plays it from the start.</summary>
    public void Play(string state, int layer = 0)
    {
        if (layer >= LayersOfGraph().Count || !_graphLayers[layer].Knows(state))
        {
            Log.Error($"{name} has no state {state} on layer {layer}.", this);
            return;
        }
        _graphLayers[layer].Play(state);
        Show();
    }

    /// <summary>Finds all animated values again after parts have been added or replaced.</summary>
    public void Rebind()
    {
        Bind();
        Show();
    }

    List<GraphPlayer> LayersOfGraph()
    {
        if (_graphLayers.Count == 0 && _graph is not null)
            foreach (var layer in _graph.AllLayers) _graphLayers.Add(new(this, layer, isGround: _graphLayers.Count == 0));
        return _graphLayers;
    }

    protected internal override void WhenEnabled()
    {
        Running.Add(this);
        Begin();
    }

    protected internal override void WhenDisabled() => Running.Remove(this);

    void Begin()
    {
        foreach (var layer in LayersOfGraph()) layer.Begin();
        Show();
    }

    internal void Update()
    {
        var seconds = _clock.Delta(this);
        foreach (var layer in _graphLayers)
        {
            layer.Choose();
            layer.Layer.Advance(seconds);
        }
        var player = Player is { IsRunning: true } ? Player : null;
        if (player is not null)
            foreach (var layer in player.Layers) layer.Advance(seconds);

        if (_movers.Count > 0) Move(seconds);
        Show();

        foreach (var layer in _graphLayers) layer.Layer.Tell(sceneObject);
        if (player is null) return;
        for (var i = 0; i < player.Layers.Count; i++) player.Layers[i].Tell(sceneObject);
    }

    /// <summary>Writes the current pose.</summary>
    internal void Show()
    {
        if (!IsRunning) return;
        if (_pose is null) Bind();
        _pose!.Begin();
        foreach (var layer in _graphLayers) layer.Layer.Sample(_pose);
        if (Player is not null)
            foreach (var layer in Player.Layers) layer.Sample(_pose);
        _pose.Write(returnsToRest: true);
    }

    void Bind()
    {
        _pose ??= new(sceneObject);
        _pose.Rebind();
        _movers.Clear();
        GetComponents(_movers);
        _pose.MovesRoot = _movers.Count == 0;
        if (_graph is null) return;
        foreach (var clip in _graph.Clips) _pose.Hold(clip);
    }

    void Move(float seconds)
    {
        var (way, turn) = (Vector3.Zero, Vector3.Zero);
        foreach (var layer in _graphLayers) layer.Layer.AddMotion(ref way, ref turn);
        if (Player is not null)
            foreach (var layer in Player.Layers) layer.AddMotion(ref way, ref turn);
        if (seconds > 0) (way, turn) = (way / seconds, turn / seconds);
        (Velocity, AngularVelocity) = (transform.Parent?.TransformVector(way) ?? way, turn);
        foreach (var mover in _movers)
            try { mover.WhenAnimatorMoved(); }
            catch (Exception error) { Log.Exception(error, this); }
    }

    IEnumerable<string> IChecked.Faults() => _graph is null ? [] : _graph.Clips.SelectMany(clip => clip.FaultsOn(sceneObject));
}
