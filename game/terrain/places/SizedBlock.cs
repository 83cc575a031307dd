namespace Blastrix;

/// <summary>Gives one size to the box colliders and the sliced or tiled sprites in and below its object, for walls of any length.</summary>
public class SizedBlock : Component
{
    [Authored] Vector2 _size = Vector2.One;

    protected override void WhenCreated()
    {
        foreach (var box in GetComponentsInChildren<BoxCollider>(true)) box.Size = _size;
        foreach (var sprite in GetComponentsInChildren<SpriteRenderer>(true)) sprite.Size = _size;
    }
}
