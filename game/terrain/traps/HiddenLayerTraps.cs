namespace Blastrix;

/// <summary>Damages everything that enters it, and can move a survivor to a safe position.</summary>
public class HiddenLayerTrap : StatelessActor
{
    /// <summary>Resolved on the victim.</summary>
    [Authored] DSGetter<INumericAttribute> _healthPoint = new();
    [Authored] protected Trigger2DFilter _triggerFilter;
    [Authored] Transform? _teleportedPosition;
    [Authored] SceneObject _damageBlueprint;
    [Authored] bool _overrideDamage;
    [Authored] float _damage = 1;

    protected override void OnBegin()
    {
        base.OnBegin();
        _triggerFilter.Register(OnTrigger);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _triggerFilter.Unregister(OnTrigger);
        StopAllRoutines();
    }

    public void Teleport(IActor victim)
    {
        if (_teleportedPosition is not null && _healthPoint.TryGetDataSet(victim, out var health) && health.Current > 0)
            victim.MovementTransform.Position = _teleportedPosition.Position;
    }

    protected virtual void OnTrigger(Collider collider, IActor? victim)
    {
        if (victim is null) return;
        AddDamageEffect(collider, victim);
        Teleport(victim);
    }

    protected virtual void AddDamageEffect(Collider collider, IActor victim)
    {
        var effect = victim.TryAddEffect(FinalUser, this, _damageBlueprint, beginEffect: false, setParentOnEnter: true,
            snapPosRotToParent: true);
        if (effect is null) return;
        effect.GetDataSet<DamageDataset>().DamagePosition = collider.ClosestPoint(transform.Position.XY()).XYZ();
        if (_overrideDamage) effect.GetDataSet<FloatEffectDataset>().Value = -_damage;
        effect.BeginIfNot();
    }
}

/// <summary>A flame with three phases: smoke as a warning, fire, and a pause. Its trigger is only active during the fire.</summary>
public class HiddenLayerFlame : HiddenLayerTrap
{
    [Authored] ParticleSystem _smokeParticle, _flameParticle;
    [Authored] float _initialDelay;
    [Authored] float _idleDuration = 1, _smokeDuration = 1, _flameDuration = 1;

    protected override void OnBegin()
    {
        base.OnBegin();
        StartRoutine(Cycle());
    }

    // If it was stopped during the fire, the trigger must be disabled, or it would do damage during the next warning.
    protected override void OnStop()
    {
        base.OnStop();
        if (!IsBeingDestroyed) PutOut();
    }

    IEnumerator Cycle()
    {
        yield return Wait.Seconds(_initialDelay);
        while (true)
        {
            _smokeParticle.Play();
            yield return Wait.Seconds(_smokeDuration);
            _smokeParticle.Stop();
            _flameParticle.Play();
            _triggerFilter.sceneObject.SetActive(true);
            yield return Wait.Seconds(_flameDuration);
            PutOut();
            yield return Wait.Seconds(_idleDuration);
        }
    }

    void PutOut()
    {
        _flameParticle.Stop();
        _triggerFilter.sceneObject.SetActive(false);
    }
}

/// <summary>Lets its victim sink for a second before it is moved to the safe position.</summary>
public class HiddenLayerLavaTrap : HiddenLayerTrap
{
    const float SinkSeconds = 1, SpeedKeptPerStep = 0.9f;

    protected override void OnTrigger(Collider collider, IActor? victim)
    {
        if (victim is null) return;
        AddDamageEffect(collider, victim);
        // A fatal hit can end the run, which also stops this trap.
        if (IsRunning) StartRoutine(Sink(collider.Body, victim));
    }

    IEnumerator Sink(Body? body, IActor victim)
    {
        for (var timer = new Timer(SinkSeconds); body.IsAlive() && timer.TickFixed();)
        {
            body.Velocity *= SpeedKeptPerStep;
            yield return Wait.Step;
        }
        if (victim.IsAlive()) Teleport(victim);
    }
}
