using System.Globalization;

namespace Engine;

/// <summary>
/// The states of an <see cref="Animator"/>, what each of them plays, and the transitions between them. The format is described in
/// <c>content/README.md</c>.
/// </summary>
public sealed class AnimatorGraph : DataAsset, IChecked
{
    [Inlined, Authored] GraphLayer _ground = new();
    [Authored] List<GraphLayer> _over = [];

    internal IEnumerable<GraphLayer> AllLayers => [_ground, .. _over];
    internal IEnumerable<AnimationClip> Clips =>
        AllLayers.SelectMany(layer => layer.States.Values).SelectMany(state => state.Clips).Distinct();

    IEnumerable<string> IChecked.Faults() => AllLayers.SelectMany(layer => layer.Faults());
}

/// <summary>A set of states, one of which is active at a time. Starts with the first one.</summary>
sealed class GraphLayer
{
    [Authored("states")] public Dictionary<string, GraphState> States = [];
    [Authored("mask")] public BodyMask? Mask;
    [Authored("weight")] public float Weight = 1;

    public IEnumerable<string> Faults()
    {
        if (States.Count == 0) yield return "A layer needs a state.";
        foreach (var (name, state) in States)
            foreach (var change in state.To)
            {
                if (!States.ContainsKey(change.State)) yield return $"{name} leads to {change.State}, which is no state of its layer.";
                if (change.When.Count == 0 && change.After is null)
                    yield return $"{name} leads to {change.State} at once; say when or after how much of its length.";
            }
    }
}

/// <summary>Plays a clip, or several clips blended by a parameter. Without clips, the object looks as authored.</summary>
sealed class GraphState
{
    static readonly AnimationClip _nothing = new();

    [Authored("clip")] public AnimationClip? Clip;
    [Authored("mix")] public List<MixPoint<float>> Mix = [];
    [Authored("by")] public string By = "";
    [Authored("speed")] public float Speed = 1;
    [Authored("to")] public List<GraphChange> To = [];

    public IEnumerable<AnimationClip> Clips => Clip is null ? Mix.Select(point => point.Clip) : [Clip];

    public AnimationState CreateState()
    {
        AnimationState state = Mix.Count > 0 ? new LineMixer(Mix) : new ClipState(Clip ?? _nothing);
        state.Speed = Speed;
        return state;
    }
}

/// <summary>A transition to another state. It is possible when all conditions are true and the state has played for long enough.</summary>
sealed class GraphChange
{
    [Authored("state")] public string State = "";
    [Authored("when")] public List<GraphCondition> When = [];
    /// <summary>As a share of the length.</summary>
    [Authored("after")] public float? After;
    /// <summary>In seconds.</summary>
    [Authored("fade")] public float Fade;

    public bool IsOpen(Animator animator, AnimationState state)
    {
        if (After is { } share && state.NormalizedTime < share) return false;
        foreach (var condition in When)
            if (!condition.Holds(animator)) return false;
        return true;
    }
}

/// <summary>Written as <c>Play</c>, <c>!IsOpen</c>, <c>Speed > 0.5</c>, <c>Speed &lt; 0.5</c> or <c>Index = 2</c>.</summary>
sealed class GraphCondition : IContentValue<GraphCondition>
{
    char _test;
    float _value;

    public int Parameter { get; private init; }

    public bool Holds(Animator animator) => _test switch
    {
        '!' => !animator.GetBool(Parameter),
        '>' => animator.GetFloat(Parameter) > _value,
        '<' => animator.GetFloat(Parameter) < _value,
        '=' => animator.GetFloat(Parameter) == _value,
        _ => animator.GetBool(Parameter),
    };

    static GraphCondition IContentValue<GraphCondition>.Read(ContentNode node)
    {
        var words = node.AsText().Split(' ');
        if (words is [['!', .. var name]]) return new() { Parameter = Animator.IdOf(name), _test = '!' };
        if (words is [{ Length: > 0 } plain]) return new() { Parameter = Animator.IdOf(plain) };
        if (words is [var number, ">" or "<" or "=", var limit] && float.TryParse(limit, CultureInfo.InvariantCulture, out var value))
            return new() { Parameter = Animator.IdOf(number), _test = words[1][0], _value = value };
        throw node.Wrong($"A condition is written as Play, !IsOpen, Speed > 0.5, Speed < 0.5 or Index = 2, not {node}.");
    }
}

/// <summary>An animator's current state in one layer of its graph.</summary>
sealed class GraphPlayer
{
    readonly Animator _animator;
    readonly GraphLayer _plan;
    readonly Dictionary<string, AnimationState> _states = [];
    string? _asked;

    public GraphPlayer(Animator animator, GraphLayer plan, bool isGround)
    {
        (_animator, _plan) = (animator, plan);
        Layer = new(isGround) { Mask = plan.Mask, Weight = plan.Weight };
        foreach (var (name, state) in plan.States) _states[name] = Layer.Add(state.CreateState());
    }

    public AnimationLayer Layer { get; }
    public string StateName { get; private set; } = "";

    public bool Knows(string state) => _states.ContainsKey(state);

    /// <summary>Enters the state that was requested while the animator was inactive, or else the first one.</summary>
    public void Begin()
    {
        Enter(_asked ?? _plan.States.Keys.First(), 0);
        _asked = null;
    }

    public void Play(string state)
    {
        if (_animator.IsRunning) Enter(state, 0);
        else _asked = state;
    }

    /// <summary>Switches to the next state if a transition is possible, at most once per frame.</summary>
    public void Choose()
    {
        foreach (var change in _plan.States[StateName].To)
        {
            if (!change.IsOpen(_animator, _states[StateName])) continue;
            foreach (var condition in change.When) _animator.TakeTrigger(condition.Parameter);
            Enter(change.State, change.Fade);
            break;
        }
        foreach (var (name, state) in _states)
            if (state is LineMixer { Weight: > 0 } mixer) mixer.Parameter = _animator.GetFloat(_plan.States[name].By);
    }

    void Enter(string state, float fade)
    {
        StateName = state;
        Layer.Play(_states[state], fade);
    }
}
