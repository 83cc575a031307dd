namespace Engine;

/// <summary>
/// A part of a figure. Its sprite is attached to the first of its bones that exists, or to its own object if there is none. Bones are
/// transforms that are found by name, so that a part can be used with other figures.
/// </summary>
public sealed class SkinnedMeshRenderer : SpriteRenderer
{
    [Authored] Transform?[] _bones = [];
    [Authored] Transform? _rootBone;

    Bounds? _localBounds;

    public Transform?[] Bones { get => _bones; set => _bones = value; }
    /// <summary>The transform below which the bones are found.</summary>
    public Transform? RootBone { get => _rootBone; set => _rootBone = value; }

    /// <summary>The box around the sprite in the bone's space. By default, that of the sprite.</summary>
    public Bounds LocalBounds
    {
        get => _localBounds ?? base.BoundsIn(Matrix4x4.Identity);
        set => _localBounds = value;
    }

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld)
    {
        var box = LocalBounds;
        return BoundsOf(new Rect(box.Min.XY(), box.Size.XY()), Hang(toWorld));
    }

    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera) => base.Draw(to, Hang(toWorld), camera);

    Matrix4x4 Hang(in Matrix4x4 toWorld)
    {
        foreach (var bone in _bones)
            if (bone.IsAlive()) return bone.DrawnToWorld;
        return toWorld;
    }
}
