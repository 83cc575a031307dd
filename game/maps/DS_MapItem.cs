namespace Blastrix;

public enum MapType { RegularMap = 0, EventMap = 1 }

/// <summary>The data of a map: its scene, the shapes of its blasts, and the pressure that shrinks them with depth.</summary>
public class DS_MapItem : DataSet, IChecked
{
    const int SearchSteps = 64; // more steps would be below the precision of a float

    public string SceneAssetName = "";
    /// <summary>The save file for the objects on the map.</summary>
    public string ActorsCategoryID = "";
    [Authored] ExplosionTextureInfo[] _shared = [];
    /// <summary>The share of a bomb's radius, by pressure resistance minus pressure.</summary>
    public AnimationCurve PressureDifferenceRadiusCurve = new();
    /// <summary>Pressure by depth.</summary>
    public AnimationCurve PressureCurve = new();
    /// <summary>Below this depth, a bomb with more resistance than needed gets a larger radius.</summary>
    public float PositiveRadiusDepthThreshold;
    public ItemRepresentationList? ContainedTerrainSections;
    /// <summary>The map's card in the map panel.</summary>
    public LoadableReferenceHandlerSceneObject DisplayBlueprint = new();
    /// <summary>A picture of the world, twice as wide as high, for the card and the loading screen.</summary>
    public Sprite? Vista;
    /// <summary>One line about the world, shown with the picture.</summary>
    public string Tagline = "";
    public Color MapDisplayBadgeColor = Color.White;
    public bool PrestigeResetAvailable;
    public MapType MapType;

    public ExplosionTextureInfo[] Shared => _shared;
    public Dictionary<int, ExplosionTextureInfo> SharedTextureDictionary { get; private set; } = [];
    /// <summary>Depth by pressure.</summary>
    public AnimationCurve InversePressureCurve { get; private set; } = new();

    // Loading a scene that does not exist would never finish.
    IEnumerable<string> IChecked.Faults()
    {
        if (SceneAssetName != "" && Assets.Find<SceneAsset>(SceneAssetName) is null) yield return $"There is no scene {SceneAssetName}.";
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        SharedTextureDictionary = [];
        foreach (var texture in _shared)
        {
            SharedTextureDictionary.Add(texture.TextureIndex, texture);
            texture.LogName = $"MapItem[{SceneAssetName}].SharedTexture[{texture.TextureIndex}]";
        }
        InvertPressure();
    }

    /// <summary>Shifts the whole pressure curve, so that it starts with the given pressure at the surface.</summary>
    public void MovePressureTo(float atSurface)
    {
        var difference = atSurface - PressureCurve.Evaluate(0);
        PressureCurve = new([.. PressureCurve.Keys.Select(key => key with { Value = key.Value + difference })]);
        InvertPressure();
    }

    void InvertPressure()
    {
        InversePressureCurve = new();
        foreach (var key in PressureCurve.Keys)
            InversePressureCurve.AddKey(new Keyframe(key.Value, key.Time, Inverse(key.InTangent), Inverse(key.OutTangent)));
    }

    public ExplosionTextureInfo? GetTexture(int textureIndex) => SharedTextureDictionary.GetValueOrDefault(textureIndex);

    /// <summary>Returns the share of its radius that a bomb has at a depth, in units below the surface.</summary>
    public float GetRadiusMultiplierAtDepth(float depth, float pressureResistance, bool effectedByOverPowerRadiusIncrement) =>
        CalculateRadiusMultiplierAtDepth(depth, pressureResistance, effectedByOverPowerRadiusIncrement);

    public float CalculateRadiusMultiplierAtDepth(float depth, float pressureResistance, bool effectedByOverPowerRadiusIncrement)
    {
        var multiplier = PressureDifferenceRadiusCurve.Evaluate(pressureResistance - PressureCurve.Evaluate(depth));
        return depth < PositiveRadiusDepthThreshold || !effectedByOverPowerRadiusIncrement ? multiplier.Clamp01() : multiplier;
    }

    /// <summary>
    /// Returns the depth at which a bomb's share of its radius drops to the threshold; the map's maximum depth if it never does.
    /// </summary>
    public float GetDepthAtRadiusThreshold(float pressureResistance, float radiusThreshold, bool effectedByOverPowerRadiusIncrement)
    {
        var (low, high) = (0f, PressureCurve[^1].Time);
        var middle = (high + low) * 0.5f;
        for (var step = 0; step < SearchSteps; step++)
        {
            if (CalculateRadiusMultiplierAtDepth(middle, pressureResistance, effectedByOverPowerRadiusIncrement) > radiusThreshold)
                low = middle;
            else high = middle;
            middle = (high + low) * 0.5f;
        }
        return middle;
    }

    /// <summary>
    /// Whether a depth from <see cref="GetDepthAtRadiusThreshold"/> is only the map's end, because the bomb is strong enough for all of it.
    /// </summary>
    public bool EndsAt(float depth) => depth >= PressureCurve[^1].Time - 0.01f;

    /// <summary>The Power that the signs near hard rock ask for at this depth.</summary>
    public int GetRequiredPower(float depth) => (int)MathF.Ceiling(PressureCurve.Evaluate(depth) / 10) * 10 + 5;

    public float GetMaxDepthPressure(float pressure) => InversePressureCurve.Evaluate(pressure);

    static float Inverse(float tangent) => tangent == 0 ? 0 : 1 / tangent;
}
