namespace Blastrix;

/// <summary>Lets the actor belong to a global group.</summary>
public class AddGroupTagOnEnter : MonoStateComponent
{
    [Authored] GenericKey _groupTag = null!;
    [Authored] bool _removeAtExit = true;

    protected override void OnEnter()
    {
        base.OnEnter();
        ActorUtility.AddToGroup(_groupTag.ID, Actor);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_removeAtExit) ActorUtility.RemoveFromGroup(_groupTag.ID, Actor);
    }
}

/// <summary>One state while a variable is true and another while it is false. Afterwards the variable is false.</summary>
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

public class EnableAnimatorOnEnterState : EnEnableAnimatorOnEnterState;
