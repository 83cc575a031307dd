namespace Blastrix;

/// <summary>Fires salvos while the unit is in its area: marks the unit's position, waits, and then runs its spawner at the mark.</summary>
public class State_MissileBattery : MonoStateComponent
{
    [Authored] ActorDetectingArea _area;
    [Authored] Actor _spawner;
    /// <summary>The spawner's target point. It is shown from the warning until the missiles have landed.</summary>
    [Authored] Transform _mark;
    /// <summary>Its trigger "Attack" is set at the warning, and "Fire" with each missile.</summary>
    [Authored] Animator _animator;
    [Authored] GenericKey _attackingTag;
    [Authored] float _warning = 1;
    [Authored] float _flightTime = 2;
    [Authored] float _rest = 1;

    protected override void OnEnter()
    {
        base.OnEnter();
        _spawner.InitializeIfNot();
        var spawner = _spawner.GetDataSet<EnemySpawnerDataset>();
        spawner.onSpawned += OnSpawned;
        UntilExit(() => spawner.onSpawned -= OnSpawned);
        StartRoutine(Fire(spawner));
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _spawner.StopIfNot();
        _mark.sceneObject.SetActive(false);
        if (Actor.HasTag(_attackingTag)) Actor.RemoveTag(_attackingTag.ID);
    }

    IEnumerator Fire(EnemySpawnerDataset spawner)
    {
        while (true)
        {
            yield return Wait.Seconds(_rest);
            while (!_area.HasAnyDetectedActor || !BrixGameStateProvider.IsPlayerReleased) yield return Wait.Frame;
            _mark.Position = BRIXPlayerHelper_Blastrix.MovementTransform.Position;
            _mark.sceneObject.SetActive(true);
            _animator.SetTrigger("Attack");
            Actor.AddTag(_attackingTag.ID);
            yield return Wait.Seconds(_warning);
            _spawner.BeginIfNot();
            while (_spawner.HasTag(spawner.BusyTag)) yield return Wait.Frame;
            _spawner.StopIfNot();
            Actor.RemoveTag(_attackingTag.ID);
            yield return Wait.Seconds(_flightTime);
            _mark.sceneObject.SetActive(false);
        }
    }

    void OnSpawned(IActor missile) => _animator.SetTrigger("Fire");
}
