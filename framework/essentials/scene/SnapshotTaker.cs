namespace Norvane;

/// <summary>Creates pictures of objects with a separate camera that draws nothing else.</summary>
[Toolkit]
public class SnapshotTaker : Component
{
    [Authored] Camera _camera;
    /// <summary>The position of the object for the picture.</summary>
    [Authored] Transform _snapshotPoint;

    /// <summary>Creates a picture of a copy of the object, from a distance that shows it completely.</summary>
    public void TakeSnapshotSprite(SceneObject blueprint, Color background, int width, int height, out Sprite sprite, out Texture texture)
    {
        var model = Objects.Clone(blueprint, _snapshotPoint);
        model.transform.ResetLocalPosRot();
        if (model.GetComponentInChildren<Renderer>() is { } renderer)
        {
            var bounds = renderer.Bounds;
            var longest = Math.Max(bounds.Size.X, Math.Max(bounds.Size.Y, bounds.Size.Z));
            _camera.transform.Position = bounds.Center - _camera.transform.Forward * (1.5f * longest);
        }
        texture = TakeSnapshot(background, width, height);
        sprite = new Sprite(texture, new(0, 0, width, height), Vector2.Zero);
        Objects.DestroyNow(model);
    }

    /// <summary>Returns the camera's image with this background colour.</summary>
    public Texture TakeSnapshot(Color backgroundColor, int width, int height)
    {
        var picture = new RenderTexture(width, height);
        _camera.Background = backgroundColor with { A = 0 };
        _camera.Target = picture;
        Drawing.Render(_camera);
        _camera.Target = null;
        var copy = picture.Copy();
        Objects.DestroyNow(picture);
        return copy;
    }
}
