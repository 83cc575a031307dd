namespace Blastrix;

/// <summary>Throws the bomb in the direction of the aim.</summary>
public class State_ThrowBomb : MonoStateComponent
{
    [Authored] DSGetter<DS_Bomb> _bombData = new();
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new();
    /// <summary>Units per second.</summary>
    [Authored] float _speed = 8;

    protected override void OnEnter()
    {
        base.OnEnter();
        var body = _physicsDataset.Required.Rigidbody!;
        body.Type = BodyType.Dynamic;
        body.Velocity = _bombData.GetDataSet(Actor)!.SpawnedDirection.XY() * _speed;
        FinishIfNot();
    }
}
