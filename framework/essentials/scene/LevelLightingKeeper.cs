/*
 * Writes a level's light, fog and sky to Surroundings when the component is created, and reads
 * them back on request. UseConfiguration decides whether the values live in the component's own
 * fields or in a shared LightConfiguration. In both classes the Set methods copy fields to
 * Surroundings and the Refresh methods copy the other way, so a new setting needs a line in each
 * direction.
 */
namespace Norvane;

/// <summary>Sets a level's light, fog and sky, either its own or shared ones.</summary>
[Toolkit]
public class LevelLightingKeeper : Component
{
    /// <summary>
    /// Must be assigned if UseConfiguration is true, as it is then used without a null check.
    /// </summary>
    public LightConfiguration? LightConfiguration;
    /// <summary>If true, uses the shared asset and ignores the other fields.</summary>
    public bool UseConfiguration;
    public Color AmbientLight = Color.White;
    public Color RealtimeShadowColor = Color.Black;
    public Color EquatorColor = Color.White;
    public Color GroundColor = Color.White;
    public float AmbientIntensity = 1;
    /// <summary>
    /// Null is written too, so an empty field replaces the sky that was set before.
    /// </summary>
    public Material? Skybox;
    public AmbientMode AmbientMode;
    /// <summary>
    /// With the default of false, a new component turns fog off even if it was on; the fog values
    /// below are still written.
    /// </summary>
    public bool Fog;
    public Color FogColor = Color.Black;
    public FogMode FogMode;
    public float FogDensity = 0.01f;
    public float FogStartDistance;
    public float FogEndDistance = 300;

    protected override void WhenCreated() => SetLightingData();

    public void SetLightingData()
    {
        if (UseConfiguration) LightConfiguration!.SetLightingData();
        else SetLightingDataOnSelf();
    }

    /// <summary>Takes over the current settings, for authors who have changed them.</summary>
    public void RefreshLightingData()
    {
        // This overwrites the shared asset, so the new values also reach the other levels that use
        // it.
        if (UseConfiguration) LightConfiguration!.RefreshLightingData();
        else RefreshLightingDataOnSelf();
    }

    public void RefreshLightingDataOnSelf()
    {
        AmbientLight = Surroundings.AmbientLight;
        AmbientIntensity = Surroundings.AmbientIntensity;
        RealtimeShadowColor = Surroundings.ShadowColor;
        GroundColor = Surroundings.GroundColor;
        EquatorColor = Surroundings.EquatorColor;
        Skybox = Surroundings.Skybox;
        AmbientMode = Surroundings.AmbientMode;
        Fog = Surroundings.HasFog;
        FogColor = Surroundings.FogColor;
        FogMode = Surroundings.FogMode;
        FogDensity = Surroundings.FogDensity;
        FogStartDistance = Surroundings.FogStart;
        FogEndDistance = Surroundings.FogEnd;
    }

    public void SetLightingDataOnSelf()
    {
        Surroundings.AmbientLight = AmbientLight;
        Surroundings.AmbientIntensity = AmbientIntensity;
        Surroundings.ShadowColor = RealtimeShadowColor;
        Surroundings.GroundColor = GroundColor;
        Surroundings.EquatorColor = EquatorColor;
        Surroundings.Skybox = Skybox;
        Surroundings.AmbientMode = AmbientMode;
        Surroundings.HasFog = Fog;
        Surroundings.FogColor = FogColor;
        Surroundings.FogMode = FogMode;
        Surroundings.FogDensity = FogDensity;
        Surroundings.FogStart = FogStartDistance;
        Surroundings.FogEnd = FogEndDistance;
    }
}

/// <summary>Light settings that several levels share.</summary>
[Toolkit]
public class LightConfiguration : DataAsset
{
    public Color AmbientLight = Color.White;
    public Color RealtimeShadowColor = Color.Black;
    public float AmbientIntensity = 1;
    public Material? Skybox;
    public AmbientMode AmbientMode;
    public bool Fog;

    /// <summary>Takes over the current settings, for authors who have changed them.</summary>
    public void RefreshLightingData()
    {
        Fog = Surroundings.HasFog;
        RealtimeShadowColor = Surroundings.ShadowColor;
        AmbientLight = Surroundings.AmbientLight;
        AmbientMode = Surroundings.AmbientMode;
        AmbientIntensity = Surroundings.AmbientIntensity;
        Skybox = Surroundings.Skybox;
    }

    /// <summary>
    /// Sets fewer values than LevelLightingKeeper does: the equator and ground colours and the
    /// fog's colour, mode, density and distances stay as they were in Surroundings. If the fog
    /// colour was red before and Fog is true here, the fog is still red afterwards.
    /// </summary>
    public void SetLightingData()
    {
        Surroundings.HasFog = Fog;
        Surroundings.ShadowColor = RealtimeShadowColor;
        Surroundings.AmbientLight = AmbientLight;
        Surroundings.AmbientIntensity = AmbientIntensity;
        Surroundings.Skybox = Skybox;
        Surroundings.AmbientMode = AmbientMode;
    }
}
