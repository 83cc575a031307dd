namespace Norvane;

/// <summary>A state that is active while an attribute's percentage is within the range, inclusive.</summary>
public struct AttributePercentageStateSetup()
{
    [Authored] Vector2 _range;
    [Authored("state")] StateField _stateField = new();

    public readonly Vector2 Range => _range;
    public readonly StateField StateField => _stateField;

    public readonly void Initialize(ISOPool? pool) => _stateField.InitializeIfNeedsInitialize(pool);
}

/// <summary>
/// Runs states depending on an attribute's percentage, such as smoke below half the health and sparks below a tenth. A state that is active
/// when this one exits keeps running, and is found again on the next entry.
/// </summary>
[Toolkit]
public class NumericAttributeFSM : InitializedMonoStateComponent
{
    [Authored] List<AttributePercentageStateSetup> _setups = [];
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _attribute = new();
    readonly HashSet<IActorState> _currentlyRunningStates = [];

    protected override void OnInitialize(ISOPool? pool)
    {
        foreach (var setup in _setups) setup.Initialize(pool);
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        Evaluate();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, Evaluate);
    }

    protected override void OnExit()
    {
        base.OnExit();
        UnregisterUpdate(UpdateMode.Update, Evaluate);
    }

    void Evaluate()
    {
        foreach (var setup in _setups)
        {
            var percentage = _attribute.Required.CurrentPercentage;
            var isInside = setup.Range.X <= percentage && percentage <= setup.Range.Y;
            var state = setup.StateField.State;
            if (isInside && _currentlyRunningStates.Add(state)) state.CheckoutEnter(Actor);
            else if (!isInside && _currentlyRunningStates.Remove(state)) state.CheckoutExit();
        }
    }
}
