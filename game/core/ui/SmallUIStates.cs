/*
 * Supplies small states that an actor runs to drive panels, labels, animators, canvases and other
 * actors. The classes don't call one another but share a pattern: OnGetData looks up the variables
 * a state reads, OnEnter applies the effect, and OnExit ends what should not outlast the state,
 * such as subscriptions, routines and links. Some call FinishIfNot at the end of OnEnter, while
 * their cleanup still waits for OnExit.
 */
namespace Blastrix;

/// <summary>Begins further panels and lends them to a group while the state lasts.</summary>
public class BeginAndLinkToggleAblesState : MonoStateComponent
{
    [Authored] List<ToggleableActor> _linked = [];
    [Authored] DSGetter<ToggleableGroupDataSet> _toggleableGroup = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _toggleableGroup.GetDataSet(Actor);
        foreach (var panel in _linked)
        {
            // A panel is initialized and begun before its scene object joins the group, so the
            // group is only handed panels that have been started.
            panel.InitializeIfNot();
            panel.BeginIfNot();
            _toggleableGroup.Data!.AddToggleable(panel.sceneObject);
        }
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var panel in _linked)
        {
            // Undone in reverse order: the panel leaves the group first and only then stops.
            _toggleableGroup.Data!.RemoveToggleable(panel.sceneObject);
            panel.StopIfNot();
        }
    }
}

/// <summary>Asks for a panel when it is entered, perhaps a moment later, when it is left, or both.</summary>
public class EnToggleAbleRequestState : MonoStateComponent
{
    [Authored] string _requestedPanelID = "GamePlay";
    [Authored] OtherToggleableGroupHandling _handling;
    [Authored] EventField<ToggleableRequestArgs> _event = new();
    [Authored] bool _onEnter;
    [Authored] float _onEnterDelay;
    [Authored] bool _onExit;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_onEnter && _onEnterDelay > 0) StartRoutine(RequestLater());
        else if (_onEnter) Request();
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_onExit) Request();
        // Drops an entry request that is still waiting: with a delay of 0.5 seconds and an exit
        // after 0.3, it is not raised.
        StopAllRoutines();
    }

    IEnumerator RequestLater()
    {
        yield return Wait.Seconds(_onEnterDelay);
        Request();
    }

    void Request() => _event.Raise(Actor, new(_requestedPanelID, null, _handling));
}

/// <summary>Writes a place in a ranking: 1st, 2nd, 3rd, 11th, 21st.</summary>
public class EnSetPlaceTextState : MonoStateComponent
{
    [Authored] DSVarGetter<int> _var = DSVarGetter<int>.SingleGlobal();
    [Authored] Label _textMesh = null!;
    [Authored] string _th = "<size=50%>th";
    [Authored] string _st = "<size=50%>st";
    [Authored] string _nd = "<size=50%>nd";
    [Authored] string _rd = "<size=50%>rd";

    protected override void OnGetData()
    {
        base.OnGetData();
        _var.Get(null);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var place = _var.Value;
        // A negative place leaves the label's text as it was. The value is read only here, so a
        // later change shows on the next entry.
        if (place >= 0) _textMesh.Text = place + EndingOf(place);
    }

    /// <summary>
    /// The arms are tried from the top, so the teens must precede the last digit: 111 gives (11, 1)
    /// and takes _th, while 21 gives (21, 1) and takes _st. Zero gets no ending.
    /// </summary>
    string EndingOf(int place) => (place % 100, place % 10) switch
    {
        _ when place == 0 => "",
        (11 or 12 or 13, _) => _th,
        (_, 1) => _st,
        (_, 2) => _nd,
        (_, 3) => _rd,
        _ => _th,
    };
}

/// <summary>Shows a number that can change.</summary>
public class EnSetTextFromIntVarState : MonoStateComponent
{
    [Authored] DSVarGetter<int> _variable = new();
    [Authored] Label _textMesh = null!;
    [Authored] string? _prefix;
    [Authored] string? _suffix;

    protected override void OnGetData()
    {
        base.OnGetData();
        _variable.Get(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // The event reports only later changes, so the current value is written first.
        Show(_variable.Value);
        _variable.onValueChanged += OnValueChanged;
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Without this, the variable would go on writing to the label after the state has ended.
        _variable.onValueChanged -= OnValueChanged;
    }

    void OnValueChanged(IDataSetContext? context, int old, int value) => Show(value);

    void Show(int value) => _textMesh.Text = _prefix + value + _suffix;
}

/// <summary>Switches an animator, and the player on its object, while the state lasts.</summary>
public class EnEnableAnimatorOnEnterState : MonoStateComponent
{
    [Authored] Animator? _animator;
    [Authored] bool _enable = true;
    [Authored] bool _disableOnExit = true;
    [Authored] AnimationPlayer? _animPlayer;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Without a live authored animator, both parts are taken from the actor, which also
        // replaces an authored _animPlayer. Otherwise _animPlayer stays as authored and may be
        // empty; Switch then leaves it out.
        if (!_animator.IsAlive())
        {
            _animator = Actor.GetComponent<Animator>()!;
            _animPlayer = _animator.GetComponent<AnimationPlayer>();
        }
        Switch(_enable);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Exit turns both off whatever _enable was; it doesn't bring back an earlier setting.
        if (_disableOnExit) Switch(false);
    }

    void Switch(bool isOn)
    {
        _animator!.enabled = isOn;
        if (_animPlayer.IsAlive()) _animPlayer.enabled = isOn;
    }
}

/// <summary>
/// Sets a canvas's enabled flag to _activate on entry and, if _deactivateOnExit is set, to false on
/// exit. Without a live authored canvas, it looks up the actor's own and keeps it for later
/// entries.
/// </summary>
public class EnEnableCanvas : MonoStateComponent
{
    [Authored] Canvas? _canvas;
    [Authored] bool _activate;
    [Authored] bool _deactivateOnExit;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!_canvas.IsAlive()) _canvas = Actor.GetComponent<Canvas>()!;
        _canvas.enabled = _activate;
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_deactivateOnExit) _canvas!.enabled = false;
    }
}

/// <summary>Runs another actor while the state lasts.</summary>
public class EnBeginActorState : MonoStateComponent
{
    [Authored] DSVarGetter<Actor> _actor = DSVarGetter<Actor>.SingleGlobal();
    [Authored] Actor? _direct;
    [Authored] bool _useDirect = true;
    [Authored] bool _stopOnExit = true;
    [Authored] bool _setAsUser;

    public Actor Used => _useDirect ? _direct! : _actor.Value;

    protected override void OnGetData()
    {
        base.OnGetData();
        if (!_direct.IsAlive()) _actor.Get(null);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Used.InitializeIfNot();
        // Set between initializing and beginning, so the actor already has its user when it
        // begins.
        if (_setAsUser) Used.UserActor = Actor;
        Used.BeginIfNot();
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_stopOnExit) Used.StopIfNot();
    }
}

/// <summary>Runs one state while a variable is true and another while it is false.</summary>
public class EnBoolVariableSM : MoldedStateMachineComponent
{
    [Authored] protected StateField _falseState = new();
    [Authored] StateField _trueState = new();
    [Authored] StateField _emptyState = StateField.Optional();
    [Authored] protected DSVarGetter<bool> _boolDataset = new();

    protected override bool ForceManualUpdate => true;
    protected override StateField InitialState => _emptyState;

    /// <summary>
    /// The two conditions are opposites, so exactly one holds at each evaluation; _emptyState is
    /// only the starting point.
    /// </summary>
    protected override void OnRequireAddTransitions()
    {
        AddAnyCallbackTransition(_falseState, () => !_boolDataset.Value);
        AddAnyCallbackTransition(_trueState, () => _boolDataset.Value);
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        _boolDataset.Get(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _boolDataset.onValueChanged += OnValueChanged;
        // Covers the value already present on entry; later evaluations come from the variable's
        // change event.
        Evaluate();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _boolDataset.onValueChanged -= OnValueChanged;
    }

    protected virtual void OnValueChanged(IDataSetContext? context, bool old, bool value) => Evaluate();
}
