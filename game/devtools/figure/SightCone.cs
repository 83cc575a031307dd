/*
 * Repaints the vertices of the mesh in _area on each late tick, and rebuilds a separate outline
 * mesh from the same vertices. States only set IsAlarmed, which the tick turns into a gradual fade
 * between two colours. The outline mesh is created and destroyed here.
 */
namespace Blastrix;

/// <summary>Colours the area that a <see cref="LineOfSightCaster"/> sees, and draws a bright line around it.</summary>
public class SightCone : Component
{
    /// <summary>In units, and in seconds.</summary>
    const float LineWidth = 0.06f, FadeTime = 0.15f;

    [Authored] MeshRenderer _area;
    [Authored] MeshRenderer _line;
    [Authored] Color _calm;
    [Authored] Color _alarmed;
    [Authored] Color _lineColor;
    Mesh _outline = null!;
    float _alarm;

    public bool IsAlarmed { get; set; }

    protected override void WhenCreated() => _line.Mesh = _outline = new();

    protected override void WhenDestroyed() => Objects.Destroy(_outline);

    protected override void WhenLateTicked()
    {
        if (_area.Mesh is not { Vertices.Count: > 2 } seen) return;
        // A tick of 0.03 s moves the alarm by 0.2, so a full fade takes five of them.
        _alarm = Math.Clamp(_alarm + (IsAlarmed ? 1 : -1) * Clock.Delta / FadeTime, 0, 1);
        var color = Color.Lerp(_calm, _alarmed, _alarm);
        seen.Colors.Clear();
        for (var i = 0; i < seen.Vertices.Count; i++) seen.Colors.Add(color);

        _outline.Clear();
        for (var i = 0; i < seen.Vertices.Count; i++) AddLine(seen.Vertices[i], seen.Vertices[(i + 1) % seen.Vertices.Count], _lineColor);
    }

    void AddLine(Vector3 from, Vector3 to, Color color)
    {
        var along = from.DirectionTo(to) * (LineWidth / 2);
        // A quarter turn in the horizontal plane. Both vectors are half a line width long, so each
        // strip also extends 0.03 past its ends and overlaps its neighbours at the corners.
        var across = new Vector3(along.Z, 0, -along.X);
        var first = _outline.Vertices.Count;
        _outline.Vertices.AddRange([from - along - across, from - along + across, to + along - across, to + along + across]);
        for (var i = 0; i < 4; i++) _outline.Colors.Add(color);
        _outline.Triangles.AddRange([first, first + 1, first + 2, first + 2, first + 1, first + 3]);
    }
}
