namespace Blastrix;

/// <summary>Lets the player run while a key is held.</summary>
public class State_RunWhileHeld : MonoStateComponent
{
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _moveSpeed = new();
    [Authored] string _button = "Fire3";
    [Authored] NorqTagChecker _mayRun;
    [Authored] float _walkSpeed = 1.5f;
    [Authored] float _runSpeed = 3.75f;
    [Authored] NorqTagChecker _isLoaded;
    [Authored] float _loadedSpeed = 2.5f;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnUpdate()
    {
        var isRunning = InputAxes.IsHeld(_button) && _mayRun.ContainsTag(Actor);
        _moveSpeed.Required.Current = !isRunning ? _walkSpeed : _isLoaded.ContainsTag(Actor) ? _loadedSpeed : _runSpeed;
    }
}
