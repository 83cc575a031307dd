namespace Engine;

/// <summary>How the ambient light is distributed.</summary>
public enum AmbientMode
{
    /// <summary>The same everywhere.</summary>
    Even,
    /// <summary>Separate colours for above, at the surface and below.</summary>
    ByHeight,
}

/// <summary>How the fog gets denser with the distance.</summary>
public enum FogMode { Linear, Exponential, ExponentialSquared }

/// <summary>Ambient light, fog and sky of the current level. They are reset when a level is loaded.</summary>
public static class Surroundings
{
    static Surroundings()
    {
        Statics.OnReset(Reset);
        Scenes.Entering += scene =>
        {
            if (scene == Scenes.Active) Reset();
        };
        Reset();
    }

    static void Reset()
    {
        AmbientMode = AmbientMode.Even;
        AmbientLight = EquatorColor = GroundColor = Color.White;
        AmbientIntensity = 1;
        ShadowColor = FogColor = Color.Black;
        Skybox = null;
        HasFog = false;
        FogMode = FogMode.Linear;
        FogDensity = 0.01f;
        (FogStart, FogEnd) = (0, 300);
    }

    public static AmbientMode AmbientMode { get; set; }
    /// <summary>The light on all lit objects. With <see cref="AmbientMode.ByHeight"/>, the light from above.</summary>
    public static Color AmbientLight { get; set; }
    /// <summary>The light at the surface, for <see cref="AmbientMode.ByHeight"/>.</summary>
    public static Color EquatorColor { get; set; }
    /// <summary>The light at the depth where daylight has faded, for <see cref="AmbientMode.ByHeight"/>.</summary>
    public static Color GroundColor { get; set; }
    public static float AmbientIntensity { get; set; }
    /// <summary>The minimum brightness, where there is hardly any light.</summary>
    public static Color ShadowColor { get; set; }

    /// <summary>Fills the background instead of the camera's colour.</summary>
    public static Material? Skybox { get; set; }

    public static bool HasFog { get; set; }
    public static Color FogColor { get; set; }
    public static FogMode FogMode { get; set; }
    /// <summary>For the two exponential modes.</summary>
    public static float FogDensity { get; set; }
    /// <summary>The distances from the camera at which linear fog starts and becomes opaque.</summary>
    public static float FogStart { get; set; }
    /// <inheritdoc cref="FogStart"/>
    public static float FogEnd { get; set; }

    // Only perspective views have distances.
    internal static bool HasFogIn(in View view) => HasFog && view.ToClip is not { M14: 0, M24: 0, M34: 0 };

    internal static void Apply(int lightPlace, int fogPlace)
    {
        var above = AmbientLight * AmbientIntensity;
        var isEven = AmbientMode == AmbientMode.Even;
        Gpu.Set(lightPlace,
            [above, isEven ? above : EquatorColor * AmbientIntensity, isEven ? above : GroundColor * AmbientIntensity, ShadowColor]);

        var range = Math.Max(FogEnd - FogStart, 0.001f);
        Gpu.Set(fogPlace, [FogColor, new(1 + (int)FogMode, FogMode == FogMode.Linear ? 1 / range : FogDensity, FogStart, 0)]);
    }
}
