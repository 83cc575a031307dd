namespace Blastrix;

/// <summary>
/// Sets the size of all box colliders and sliced or tiled sprites in its object and the children, for walls of any length.
/// </summary>
public class SizedBlock : Component
{
    [Authored] Vector2 _size = Vector2.One;

    protected override void WhenCreated()
    {
        foreach (var box in GetComponentsInChildren<BoxCollider>(true)) box.Size = _size;
        foreach (var sprite in GetComponentsInChildren<SpriteRenderer>(true)) sprite.Size = _size;
    }
}
