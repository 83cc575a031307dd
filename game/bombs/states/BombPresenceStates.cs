namespace Blastrix;

/// <summary>Shows a bomb until its first explosion, and keeps it active until all its blasts have been processed.</summary>
public class State_BombPresence : State_BombExplosionExtraBase
{
    [Authored] SceneObject _look;
    /// <summary>If true, the sprite ignores the direction in which the bomb was thrown.</summary>
    [Authored] bool _staysUpright = true;
    int _openBlasts;

    protected override bool IgnoresLateResults => true;

    protected override void OnEnter()
    {
        _look.SetActive(true);
        if (_staysUpright) _look.transform.Rotation = Quaternion.Identity;
        base.OnEnter();
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _openBlasts = 0;
        UsableData.ComponentsWorkingOnExplosion.Remove(this);
    }

    protected override void OnExploded(ExplosionSignalArgs explosion)
    {
        _look.SetActive(false);
        if (_openBlasts++ == 0) UsableData.ComponentsWorkingOnExplosion.Add(this);
    }

    protected override void OnExplosionCalculated(ExplosionCalculatedArgs explosion)
    {
        if (--_openBlasts == 0) UsableData.ComponentsWorkingOnExplosion.Remove(this);
    }
}

/// <summary>On a bomb that waits after it was placed: lets the unit throw the next one.</summary>
public class State_FreeBombSlot : MonoStateComponent
{
    protected override void OnEnter()
    {
        base.OnEnter();
        Actor.CheckoutFinished(nameof(State_FreeBombSlot));
        FinishIfNot();
    }
}
