namespace Blastrix;

/// <summary>Spins the wheel on request, and selects the segment at which it stops.</summary>
public class State_EventTypeRoll : MonoStateComponent
{
    const float Unknown = 999;

    [Authored, Resolved] DSGetter<DS_EventRollPanel> _rollPanel = new();
    [Authored] EventField _startRollEvent = new();

    DS_EventRollPanel Wheel => _rollPanel.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        Wheel.IsRolling = false;
        RegisterToEventField(_startRollEvent, OnStartRoll);
        UntilExit(StopAllRoutines);
    }

    void OnStartRoll(EventArgs args)
    {
        if (!Wheel.IsRolling) StartRoutine(Roll());
    }

    IEnumerator Roll()
    {
        var speed = Wheel.CurrentRollSpeed = Wheel.RollSpeed * Chance.Range(1 - Wheel.RollSpeedRandomness, 1 + Wheel.RollSpeedRandomness);
        Wheel.IsRolling = true;
        for (var timer = new Timer(Wheel.RollDuration); timer.IsRunning;)
        {
            timer.Tick();
            Turn();
            yield return Wait.Frame;
        }
        for (var timer = new Timer(Wheel.RollSlowDownDuration); timer.IsRunning;)
        {
            timer.Tick();
            Wheel.CurrentRollSpeed = Wheel.RollSlowDownCurve.Evaluate(timer.Percentage) * speed;
            Turn();
            yield return Wait.Frame;
        }
        Wheel.SelectedIndex = FindSelected();
        Wheel.IsRolling = false;
        Wheel.RollMoveUp.Play();
        Wheel.RollResultExplanationContainer.SetActive(true);
    }

    void Turn() => Wheel.RollTransform.LocalRotation *= Rotations.AboutZ(Clock.Delta * Wheel.CurrentRollSpeed);

    /// <summary>The points are at the borders: one that has passed the top belongs to the next segment.</summary>
    int FindSelected()
    {
        var (closest, selected) = (Unknown, -1);
        for (var i = 0; i < Wheel.RollPoints.Length; i++)
        {
            var up = Wheel.RollPoints[i].Up;
            var angle = MathF.Atan2(-up.X, up.Y) * HMath.RadiansToDegrees;
            if (MathF.Abs(angle) < MathF.Abs(closest)) (closest, selected) = (angle, i);
        }
        Log.Info("closest angle " + closest);
        if (closest >= 0 || selected < 0) return selected;
        return selected > 0 ? selected - 1 : Wheel.RollPoints.Length - 1;
    }
}

/// <summary>
/// Replaces the current event by the one that the wheel has selected; if it is the same, the player spins again. The number of entries
/// stays, so it costs the same.
/// </summary>
public class State_SwapEvent : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_EventRollPanel> _rollPanel = new();
    [Authored] Button _spinButton;
    [Authored] SceneObject _playButton;
    [Authored] EventField _startRollEvent = new();
    /// <summary>In the order of the wheel's points.</summary>
    [Authored] ItemKeyProvider[] _events = [];
    [Authored] Label[] _names = [], _descriptions = [];
    [Authored] Image _icon;

    protected override void OnEnter()
    {
        base.OnEnter();
        var wheel = _rollPanel.Required;
        wheel.RollResultExplanationContainer.SetActive(false);
        _playButton.SetActive(false);
        _spinButton.sceneObject.SetActive(true);
        _spinButton.Clicked += Spin;
        UntilExit(() => _spinButton.Clicked -= Spin);
        wheel.onIsRollingChanged += OnIsRollingChanged;
        UntilExit(() => wheel.onIsRollingChanged -= OnIsRollingChanged);
    }

    void Spin() => _startRollEvent.Raise(Actor);

    void OnIsRollingChanged(IActor panel, bool isRolling)
    {
        var wheel = _rollPanel.Required;
        wheel.RollResultExplanationContainer.SetActive(!isRolling);
        _spinButton.sceneObject.SetActive(false);
        _playButton.SetActive(false);
        if (isRolling) return;

        var provider = GlobalServices.GetService<IEventMapProvider>();
        // The event that was current when the panel opened may be over.
        provider.PrepareEvaluatedEvents();
        var schedule = provider.GlobalPersistent;
        var item = _events[wheel.SelectedIndex];
        var isAnother = item.Key != schedule.EvaluatedEvents[0].EventItemKey;
        (isAnother ? _playButton : _spinButton.sceneObject).SetActive(true);
        var data = item.GetDataSet<DS_EventMapItem>();
        _names.Write(data.EventName);
        _descriptions.Write(isAnother ? data.Description : "That is the current one. Spin again!");
        _icon.Sprite = data.Picture;
        if (!isAnother) return;
        schedule.EvaluatedEvents[0] = schedule.EvaluatedEvents[0] with { EventItemKey = item.Key };
        schedule.SaveData(null);
    }
}
