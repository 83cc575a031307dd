namespace Blastrix;

/// <summary>
/// Moves its children behind this object like the links of a chain. They are drawn facing left, and the first is nearest to the head.
/// </summary>
public class SegmentTrail : Component
{
    [Authored] float _spacing = 0.2f;
    Vector2[] _places = [];

    // Start with all segments at the head, so that the body comes out of one hole.
    protected override void WhenEnabled() => _places = [.. transform.Children.Select(_ => transform.Position.XY())];

    protected override void WhenLateTicked()
    {
        var ahead = transform.Position.XY();
        for (var i = 0; i < _places.Length; i++)
        {
            var (segment, back) = (transform.Children[i], _places[i] - ahead);
            ahead = _places[i] = ahead + back * (_spacing / MathF.Max(back.Length(), _spacing));
            segment.SetPositionAndRotation(ahead.XYZ(), Rotations.AboutZ(float.RadiansToDegrees(MathF.Atan2(back.Y, back.X))));
            segment.LocalScale = new(1, back.X < 0 ? -1 : 1, 1);
        }
    }
}
