namespace Norvane;

public static class KRendererExtensions
{
    /// <summary>Returns whether any part of it can be in the camera's view.</summary>
    public static bool IsVisibleFrom(this Renderer renderer, Camera camera) => camera.CanSee(renderer.Bounds);
}

public static class SpriteRenderersExtension
{
    /// <summary>Scales the object so that its sprite has this size.</summary>
    public static void SetSizeConsideringSprite(this SpriteRenderer spriteRenderer, Vector2 size, bool isWorldSize)
    {
        if (spriteRenderer.Sprite is not { } sprite) return;
        var own = isWorldSize ? sprite.Bounds.Size.XY() : sprite.Rect.Size / sprite.PixelsPerUnit;
        spriteRenderer.transform.LocalScale = (size / own).XYZ(1);
    }

    /// <summary>Sets the width; the height follows from the sprite's shape.</summary>
    public static void SetSizeConsideringSprite(this SpriteRenderer spriteRenderer, float size, bool isWorldSize)
    {
        if (spriteRenderer.Sprite is { } sprite)
            spriteRenderer.SetSizeConsideringSprite(new Vector2(size, size * sprite.Rect.Height / sprite.Rect.Width), isWorldSize);
    }
}

public static class KLineRendererExtension
{
    public static void SetTwoPointLine(this LineRenderer line, Vector3 startPosition, Vector3 endPosition)
    {
        line.transform.Position = Vector3.Zero;
        line.SetPoints(startPosition, endPosition);
    }

    /// <summary>Draws a line with the length of the direction. The parameter <paramref name="length"/> is ignored.</summary>
    public static void SetDirectionLine(this LineRenderer line, Vector3 startPosition, Vector3 direction, float length) =>
        line.SetTwoPointLine(startPosition, startPosition + direction);
}

/// <summary>The size of the area that an orthographic camera shows.</summary>
public static class CameraExtensions
{
    public static float GetOrthographicWorldScreenHeight(this Camera camera) => 2 * camera.HalfHeight;
    public static float GetOrthographicWorldScreenWidth(this Camera camera) => 2 * camera.HalfHeight * Screen.Aspect;
}

/// <summary>Plays sounds. Does nothing if the clip or the source is missing.</summary>
public static class AudioExtension
{
    public static void SafePlayOneShot(this AudioSource? source, AudioClip? clip, float volumeScale = 1)
    {
        if (source.IsAlive() && clip.IsAlive()) source.PlayOneShot(clip, volumeScale);
    }

    public static void SafeAssignedPlay(this AudioSource? source, AudioClip? clip, float? volume = null, bool? looped = null)
    {
        if (!source.IsAlive() || !clip.IsAlive()) return;
        source.Volume = volume ?? source.Volume;
        source.Loop = looped ?? source.Loop;
        source.Clip = clip;
        source.Play();
    }

    public static void SafeAssignedStop(this AudioSource? source)
    {
        if (source.IsAlive()) source.Stop();
    }
}
