namespace Blastrix;

/// <summary>Flies in its up direction until it hits something or its time is up.</summary>
public class Actor_TurretProjectile : Actor
{
    [Authored] TriggerArea2D _triggerArea2D;
    [Authored] float _moveSpeed;
    [Authored] float _lifeTime;
    float _remainingLifeTime;

    protected override void OnBegin()
    {
        base.OnBegin();
        _remainingLifeTime = _lifeTime;
        _triggerArea2D.onTriggerEnterEvent += OnTriggered;
        StaticUpdater.onUpdate += Fly;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _triggerArea2D.onTriggerEnterEvent -= OnTriggered;
        StaticUpdater.onUpdate -= Fly;
    }

    void Fly()
    {
        if (!IsRunning || GameModeStatusProvider.IsGameModePaused) return;
        transform.Position += transform.Up * (_moveSpeed * Clock.Delta);
        if ((_remainingLifeTime -= Clock.Delta) <= 0) StopIfNot();
    }

    void OnTriggered(Collider collider, IActor? target)
    {
        var damager = GetDataSet<DamagerDataset>();
        target?.Damage(FinalUser, this, damager.DamageBlueprint!, damager.Damage);
        StopIfNot();
    }
}
