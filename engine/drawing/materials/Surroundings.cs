namespace Engine;

/// <summary>Where the light comes from that is everywhere.</summary>
public enum AmbientMode
{
    /// <summary>The same all around.</summary>
    Even,
    /// <summary>One colour high above, another at the surface, a third deep down.</summary>
    ByHeight,
}

/// <summary>How the fog thickens with the distance.</summary>
public enum FogMode { Linear, Exponential, ExponentialSquared }

/// <summary>
/// What the things of a level stand in: light from everywhere, the air before them, and the sky behind. Each level begins
/// without anything special.
/// </summary>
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
    /// <summary>Tints all that is lit; by height it is the light from above.</summary>
    public static Color AmbientLight { get; set; }
    /// <summary>By height, the light at the surface.</summary>
    public static Color EquatorColor { get; set; }
    /// <summary>By height, the light at the depth where daylight has faded.</summary>
    public static Color GroundColor { get; set; }
    public static float AmbientIntensity { get; set; }
    /// <summary>Where hardly any light falls, it is still as bright as this.</summary>
    public static Color ShadowColor { get; set; }

    /// <summary>Fills the picture behind everything, in place of the camera's plain background.</summary>
    public static Material? Skybox { get; set; }

    public static bool HasFog { get; set; }
    public static Color FogColor { get; set; }
    public static FogMode FogMode { get; set; }
    /// <summary>For the two exponential kinds.</summary>
    public static float FogDensity { get; set; }
    /// <summary>The distances from the camera between which linear fog goes from nothing to all.</summary>
    public static float FogStart { get; set; }
    /// <inheritdoc cref="FogStart"/>
    public static float FogEnd { get; set; }

    // Only a picture in perspective has distances.
    internal static bool HasFogIn(in View view) => HasFog && view.ToClip is not { M14: 0, M24: 0, M34: 0 };

    internal static void Apply(int lightPlace, int fogPlace)
    {
        var above = AmbientLight * AmbientIntensity;
        var isEven = AmbientMode == AmbientMode.Even;
        Gpu.Set(lightPlace, [above, isEven ? above : EquatorColor * AmbientIntensity, isEven ? above : GroundColor * AmbientIntensity, ShadowColor]);

        var range = Math.Max(FogEnd - FogStart, 0.001f);
        Gpu.Set(fogPlace, [FogColor, new(1 + (int)FogMode, FogMode == FogMode.Linear ? 1 / range : FogDensity, FogStart, 0)]);
    }
}
