namespace Blastrix;

/// <summary>Keeps the camera on a sticky bomb until its blast is done, and changes its particles when it sticks.</summary>
public class State_FuelBomb : State_BombExplosionExtraBase
{
    [Authored, Resolved] DSGetter<DS_StickyBomb> _stickyBomb = new();
    [Authored] EventField<FollowTargetChangeArgs> _changeCamera = new();
    [Authored] EventField<Transform> _endFollowCamera = new();
    [Authored] SceneObject _notStuckParticle;
    [Authored] SceneObject _stuckParticle;

    protected override bool IgnoresLateResults => true;

    protected override void OnEnter()
    {
        base.OnEnter();
        _changeCamera.Raise(Actor, new(Actor.MovementTransform, duration: 0, delay: 0));
        UntilExit(() => _endFollowCamera.Raise(Actor, Actor.MovementTransform));
        _stickyBomb.Required.onIsStuckChanged += IsStuckChanged;
        UntilExit(() => _stickyBomb.Required.onIsStuckChanged -= IsStuckChanged);
        ShowStuck(false);
    }

    protected override void OnExplosionCalculated(ExplosionCalculatedArgs explosion) => FinishIfNot();
    protected override void OnExploded(ExplosionSignalArgs explosion) { }

    void IsStuckChanged(IActor? actor, bool value) => ShowStuck(true);

    void ShowStuck(bool isStuck)
    {
        _notStuckParticle.SetActive(!isStuck);
        _stuckParticle.SetActive(isStuck);
    }
}
