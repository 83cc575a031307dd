namespace Blastrix;

/// <summary>Throws the bomb in the direction of the aim.</summary>
public class State_ThrowBomb : MonoStateComponent
{
    static readonly int _solid =
        BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround, BrixLayersHelper.KnownLayers.Environment);

    [Authored] DSGetter<DS_Bomb> _bombData = new();
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new();
    /// <summary>Units per second.</summary>
    [Authored] float _speed = 8;

    protected override void OnEnter()
    {
        base.OnEnter();
        var body = _physicsDataset.Required.Rigidbody!;
        StayBeforeRock(body);
        body.Type = BodyType.Dynamic;
        body.Velocity = _bombData.GetDataSet(Actor)!.SpawnedDirection.XY() * _speed;
        FinishIfNot();
    }

    /// <summary>A bomb appears slightly in front of a moving unit, which can be on the other side of a thin ledge.</summary>
    void StayBeforeRock(Body body)
    {
        var unit = Actor.FinalUser.MovementTransform.Position.XY();
        var way = body.Position - unit;
        if (way == default) return;
        var hit = Physics.CircleCast(unit, _physicsDataset.Required.CircleCollider!.Radius, Vector2.Normalize(way), way.Length(), _solid);
        if (hit) body.Position = hit.Center;
    }
}
