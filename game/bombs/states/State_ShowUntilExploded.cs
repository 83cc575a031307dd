namespace Blastrix;

/// <summary>The bomb itself, which is seen until it blows up, while its blast goes on.</summary>
public class State_ShowUntilExploded : State_BombExplosionExtraBase
{
    [Authored] SceneObject _look = null!;

    protected override void OnEnter()
    {
        _look.SetActive(true);
        base.OnEnter();
    }

    protected override void OnExploded(ExplosionSignalArgs explosion)
    {
        _look.SetActive(false);
        FinishIfNot();
    }

    protected override void OnExplosionCalculated(ExplosionCalculatedArgs explosion) { }
}
