namespace Blastrix;

/// <summary>The behaviour of a treasure bug: it waits, warns when the unit comes near, runs away, and waits again.</summary>
public class SM_TreasureBugAI : MoldedStateMachineComponent
{
    [Authored] StateField _wait = new(), _warn = new(), _run = new(), _dead = new();
    [Authored, Resolved] DSVarGetter<bool> _stoppedRunning = new(), _warning = new(), _startRunning = new(), _isDead = new();

    protected override StateField InitialState => _wait;

    protected override void OnRequireAddTransitions()
    {
        AddAnyCallbackTransition(_dead, DeadCondition);
        AddCallbackTransition(_wait, _warn, Wait2WarnCondition);
        AddCallbackTransition(_warn, _run, Warn2RunCondition);
        AddCallbackTransition(_run, _wait, Run2WaitCondition);
    }

    bool DeadCondition() => _isDead.Value;
    bool Wait2WarnCondition() => _warning.Value;
    bool Warn2RunCondition() => _startRunning.Value;
    bool Run2WaitCondition() => _stoppedRunning.Value;
}

/// <summary>The base class of states that read the treasure bug's data.</summary>
public abstract class TreasureBugState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BrixAI_TreasureBug> _goblinDrillerDS = new();

    public DS_BrixAI_TreasureBug TreasureBug => _goblinDrillerDS.Required;
    protected Vector2 Position => Actor.MovementTransform.Position.XY();
}

/// <summary>Resets the bug's body, health and remaining runs.</summary>
public class State_TreasureBug_ResetData : TreasureBugState
{
    [Authored, Resolved] DSGetter<INumericAttribute> _numericAttribute = new();
    [Authored, Resolved] DSVarGetter<bool> _stoppedRunning = new(), _startRunning = new(), _warning = new(), _isDead = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        TreasureBug.RunCount = TreasureBug.InitialRunCount;
        foreach (var (part, pose) in TreasureBug.DeadBodyPartInitialTransform)
        {
            (part.transform.LocalPosition, part.transform.LocalRotation) = (pose.WithZ(0), Rotations.AboutZ(pose.Z));
            part.sceneObject.SetActive(false);
        }
        foreach (var alive in TreasureBug.AliveSceneObjects) alive.SetActive(true);
        _stoppedRunning.Value = _startRunning.Value = _warning.Value = _isDead.Value = false;
        TreasureBug.Animator.SetFloat("Speed", 0);
        _numericAttribute.Required.Current = _numericAttribute.Required.CurrentMax;
        FinishIfNot();
    }
}

/// <summary>Raises the alarm when the unit is near, as long as the bug has runs left.</summary>
public class State_TreasureBug_SearchNearbyPlayer : TreasureBugState
{
    const int FramesBetweenChecks = 10;
    const float GiveUpRanges = 5;

    [Authored, Resolved] DSVarGetter<bool> _stoppedRunning = new(), _startRunning = new(), _warning = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Search(Entry));
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
    }

    IEnumerator Search(int entry)
    {
        while (entry == Entry && IsRunning && TreasureBug.RunCount >= 1)
        {
            Check();
            for (var i = 0; i < FramesBetweenChecks; i++) yield return Wait.Frame;
        }
    }

    void Check()
    {
        var unit = BRIXPlayerHelper_Blastrix.MovementTransform.Position.XY();
        var distance = Vector2.Distance(unit, Position);
        // Also warn if the unit is already close at the first check: only a bug that warns can run.
        if (distance < TreasureBug.WarningRange) (_stoppedRunning.Value, _warning.Value) = (false, true);
        if (distance < TreasureBug.ScanRange)
            (TreasureBug.DirectionBetweenPlayer, _startRunning.Value) = (unit.DirectionTo(Position), true);
        if (Position.Y - unit.Y > GiveUpRanges * TreasureBug.WarningRange) Actor.StopIfNot();
    }
}

/// <summary>Shows a warning sign that stays upright while the bug turns.</summary>
public class State_TreasureBug_Warn : MonoStateComponent
{
    [Authored] SceneObject _warnGO;
    [Authored] Transform _unRotated;

    protected override void OnEnter()
    {
        base.OnEnter();
        _warnGO.SetActive(true);
        RegisterUpdate(UpdateMode.Update, KeepUpright);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _warnGO.SetActive(false);
        UnregisterUpdate(UpdateMode.Update, KeepUpright);
    }

    void KeepUpright() => _unRotated.Rotation = Quaternion.Identity;
}
