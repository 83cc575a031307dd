namespace Blastrix;

/// <summary>
/// Lays a round shadow on the ground below its parent, and over the edges of steps. It shrinks while the parent is in the air.
/// </summary>
public class GroundShadow : Component
{
    /// <summary>How far above the ground it lies, and how much lower or higher the next step is at least, in units.</summary>
    const float Gap = 0.015f, Step = 0.03f;
    /// <summary>Rays start this high above the feet.</summary>
    const float Highest = 0.4f;
    const int Spokes = 32, SearchSteps = 6;

    [Authored] MeshRenderer _renderer;
    [Authored] Color _color;
    /// <summary>Along x and z.</summary>
    [Authored] Vector2 _radius = new(0.575f, 0.4f);
    [Authored] Vector2 _offset = new(0.06f, -0.04f);
    [Authored] float _reach = 3;

    readonly CastHit3D[] _hits = new CastHit3D[16];
    /// <summary>
    /// For each direction, the share of the radius that lies on the same ground as the middle, and the ground at the rim.
    /// </summary>
    readonly (float Share, Ground Rim)[] _spokes = new (float, Ground)[Spokes];
    Mesh _mesh = null!;

    protected override void WhenCreated() => _renderer.Mesh = _mesh = new();

    protected override void WhenDestroyed() => Objects.Destroy(_mesh);

    protected override void WhenLateTicked()
    {
        _mesh.Clear();
        var feet = transform.Parent!.Position;
        if (FindGround(feet) is not { } ground) return;
        var middle = feet + new Vector3(_offset.X, 0, _offset.Y);
        var radius = _radius * Math.Clamp(1 - (feet.Y - ground.Point.Y) / _reach, 0, 1);
        transform.SetPositionAndRotation(feet, Quaternion.Identity);

        for (var i = 0; i < Spokes; i++) _spokes[i] = Follow(ground, middle, Way(i));
        for (var i = 0; i < Spokes; i++)
        {
            var next = (i + 1) % Spokes;
            var ((share, rim), (nextShare, nextRim)) = (_spokes[i], _spokes[next]);
            Add(ground, middle, middle + Way(i) * share, middle + Way(next) * nextShare);
            if (share == 1 && nextShare == 1) continue;
            var other = share < 1 ? rim : nextRim;
            Add(other, middle + Way(i) * share, middle + Way(i), middle + Way(next));
            Add(other, middle + Way(i) * share, middle + Way(next), middle + Way(next) * nextShare);
        }

        Vector3 Way(int spoke)
        {
            var (z, x) = MathF.SinCos(spoke * MathF.Tau / Spokes);
            return new(x * radius.X, 0, z * radius.Y);
        }

        void Add(Ground on, Vector3 first, Vector3 second, Vector3 third)
        {
            foreach (var corner in (ReadOnlySpan<Vector3>)[first, second, third])
            {
                _mesh.Triangles.Add(_mesh.Vertices.Count);
                _mesh.Vertices.Add(corner with { Y = on.HeightAt(corner) + Gap } - feet);
                _mesh.Colors.Add(_color);
            }
        }
    }

    (float Share, Ground Rim) Follow(Ground ground, Vector3 middle, Vector3 way)
    {
        if (FindGround(middle + way) is not { } rim || IsSame(middle + way)) return (1, ground);
        var (near, far) = (0f, 1f);
        for (var i = 0; i < SearchSteps; i++)
        {
            var share = (near + far) / 2;
            if (IsSame(middle + way * share)) near = share;
            else far = share;
        }
        return (near, rim);

        bool IsSame(Vector3 place) => FindGround(place) is not { } found || MathF.Abs(found.Point.Y - ground.HeightAt(place)) < Step;
    }

    /// <summary>Returns null if there is no ground, or if the place is inside a collider.</summary>
    Ground? FindGround(Vector3 place)
    {
        var count = Physics3D.Raycast(place + new Vector3(0, Highest, 0), -Vector3.UnitY, _reach + Highest,
            new(Layers.Everything, WithTriggers: false), _hits);
        for (var i = 0; i < count; i++)
        {
            var hit = _hits[i];
            if (hit.Collider!.transform.IsChildOf(transform.Parent!)) continue;
            return hit.Distance > 0 ? new(hit.Point, hit.Normal) : null;
        }
        return null;
    }

    readonly record struct Ground(Vector3 Point, Vector3 Normal)
    {
        public float HeightAt(Vector3 place) => Point.Y - ((place.X - Point.X) * Normal.X + (place.Z - Point.Z) * Normal.Z) / Normal.Y;
    }
}
