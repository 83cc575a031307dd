namespace Blastrix;

/// <summary>Draws an outline around a rope and a claw at its tip while the rope is visible.</summary>
public class RopeDressing : Component
{
    [Authored] GrappleHook _grapple;
    [Authored] LineRenderer _outline;
    /// <summary>Points along its up axis.</summary>
    [Authored] Transform? _tip;

    protected override void WhenLateTicked()
    {
        var rope = _grapple.Line;
        _outline.enabled = rope.enabled;
        _tip?.sceneObject.SetActive(rope.enabled);
        if (!rope.enabled) return;

        _outline.PointCount = rope.PointCount;
        for (var i = 0; i < rope.PointCount; i++) _outline[i] = rope[i];
        var end = rope[rope.PointCount - 1];
        _tip?.Position = end;
        _tip?.Up = (end - rope[0]).WithZ(0);
    }

    protected override void WhenDisabled() => _tip.OrNull()?.sceneObject.SetActive(false);
}
