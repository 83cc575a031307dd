namespace Blastrix;

/// <summary>Keeps its object on the ground below the parent, as a shadow. It shrinks while the parent is in the air.</summary>
public class GroundShadow : Component
{
    const float AboveGround = 0.015f;

    [Authored] float _reach = 3;
    [Authored] Vector3 _offset = new(0.06f, 0, -0.04f);

    readonly CastHit3D[] _hits = new CastHit3D[16];
    Vector3 _scale;

    protected override void WhenCreated() => _scale = transform.LocalScale;

    protected override void WhenLateTicked()
    {
        var owner = transform.Parent!;
        var count = Physics3D.Raycast(owner.Position + new Vector3(0, 0.4f, 0), -Vector3.UnitY, _reach, new(Layers.Everything, WithTriggers: false), _hits);
        for (var i = 0; i < count; i++)
        {
            var hit = _hits[i];
            if (hit.Collider!.transform.IsChildOf(owner)) continue;
            transform.Position = hit.Point + hit.Normal * AboveGround + _offset;
            // A sprite shows its face against its forward axis.
            transform.Rotation = Rotations.Look(-hit.Normal, Vector3.UnitZ);
            transform.LocalScale = _scale * Math.Clamp(1 - (hit.Distance - 0.4f) / _reach, 0, 1);
            return;
        }
        transform.LocalScale = Vector3.Zero;
    }
}
