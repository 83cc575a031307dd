namespace Blastrix;

/// <summary>Draws a chain from a chain bomb to the last linked bomb that was placed before it.</summary>
[ListedAfter(typeof(ConnectedBombState))] // which links the bomb
public class State_ConnectedBombChain : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ConnectedBomb> _connectedBombDataset = new();
    /// <summary>A tiled sprite that extends along its x axis.</summary>
    [Authored] SpriteRenderer _chain;
    IActor? _neighbour;

    List<IActor> Links => _connectedBombDataset.Required.ConnectedBombs;

    protected override void OnEnter()
    {
        base.OnEnter();
        _neighbour = Links.LastOrDefault();
        Stretch();
        RegisterUpdate(UpdateMode.LateUpdate, Stretch);
        FinishIfNot();
    }

    void Stretch()
    {
        if (_neighbour is not null && !Links.Contains(_neighbour)) _neighbour = null;
        _chain.enabled = _neighbour is not null;
        if (_neighbour is null) return;
        var way = (_neighbour.MovementTransform.Position - _chain.transform.Position).XY();
        _chain.transform.Rotation = Rotations.AboutZ(float.RadiansToDegrees(MathF.Atan2(way.Y, way.X)));
        _chain.Size = _chain.Size with { X = way.Length() };
    }
}
