namespace Blastrix;

/// <summary>The physics and look of a rope: how it hangs, stretches and tears.</summary>
[Toolkit]
public class RopeConfiguration : DataAsset
{
    public float DefaultSingleRopeLength = 5;
    public float BlueprintResolution = 0.2f;
    public float RopeThickness = 0.05f;
    public float RopeDamping = 0.75f;
    public float TearResistance = 200;
    public float BendCompilance = 0.1f;
    public float MaxBending = 0.1f;
    public float StrechingScale = 0.9f;
    public float StrechingCompilance = 0.1f;
    public float MaxStrechingCompression = 0.1f;
    public float ConnectionPointMass = 0.1f;
    public RopeVisualConfigurationAsset? visualConfiguration;
    /// <summary>If true, the thickness below replaces the rope's own.</summary>
    public bool overrideTickness;
    public float tickness = 1;

    public float MaxSingleRopeLength { get; set; }
}

/// <summary>The look of a rope: a chain of objects, or a strip with a material.</summary>
[Toolkit]
public class RopeVisualConfigurationAsset : DataAsset
{
    public bool chainRenderer;
    public ChainRendererSetup chainRendererSetup = new();
    public MaterialRendererSetup materialRendererSetup = new();

    /// <summary>Override it to change the rope's object.</summary>
    public virtual void ApplyVisuality(SceneObject rope) { }

    public class ChainRendererSetup
    {
        public List<SceneObject> ChainSections = [];
        public Vector3 ChainScale;
        public float Twist;
    }

    public class MaterialRendererSetup
    {
        public Vector2 UVScale;
        /// <summary>If true, the rope's colour selects the material.</summary>
        public bool HasDictionary;
        public BasicColorMaterialDictionaryData? MaterialDictionary;
        public Material? Material;
        public bool HasCustomThicness;
        public float CustomThicness;
    }
}
