namespace Blastrix;

/// <summary>Runs one state while a variable is true and another while it is false.</summary>
public class EnBoolVariableSM : MoldedStateMachineComponent
{
    [Authored] protected StateField _falseState = new();
    [Authored] StateField _trueState = new();
    [Authored] StateField _emptyState = StateField.Optional();
    [Authored, Resolved] protected DSVarGetter<bool> _boolDataset = new();

    protected override bool ForceManualUpdate => true;
    protected override StateField InitialState => _emptyState;

    protected override void OnRequireAddTransitions()
    {
        AddAnyCallbackTransition(_falseState, () => !_boolDataset.Value);
        AddAnyCallbackTransition(_trueState, () => _boolDataset.Value);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _boolDataset.onValueChanged += OnValueChanged;
        UntilExit(() => _boolDataset.onValueChanged -= OnValueChanged);
        Evaluate();
    }

    protected virtual void OnValueChanged(IDataSetContext? context, bool old, bool value) => Evaluate();
}

/// <summary>Runs one state while a variable is true and another while it is false, and resets the variable to false on exit.</summary>
[Toolkit]
public class BoolDatasetSM : EnBoolVariableSM
{
    public bool DeActivateOnExit = true;
    [Authored] bool _log;

    protected override StateField InitialState => _falseState;

    protected override void OnExit()
    {
        base.OnExit();
        if (DeActivateOnExit) _boolDataset.Value = false;
    }

    protected override void OnValueChanged(IDataSetContext? context, bool old, bool value)
    {
        if (_log) Log.Info("bool var changed to " + value);
        base.OnValueChanged(context, old, value);
    }
}
