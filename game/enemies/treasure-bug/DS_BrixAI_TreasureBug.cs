namespace Blastrix;

/// <summary>Settings and state of a treasure bug: detecting the unit, running away and dying.</summary>
public class DS_BrixAI_TreasureBug : DataSet
{
    /// <summary>It runs away when the unit is closer than this.</summary>
    public float ScanRange;
    /// <summary>It shows a warning within this distance, and gives up when it is five times as far above the unit.</summary>
    public float WarningRange;
    /// <summary>The length of one escape path.</summary>
    public float RunRange;
    public int InitialRunCount;
    public float SplineAddDistance;
    /// <summary>The curvature of the path, in degrees.</summary>
    public float SplineCurveStrength;
    public float InitialRunSpeed;
    public float SpeedDecrementPerRun;
    /// <summary>An actor with a body and a <see cref="DS_GivenItem"/>.</summary>
    public SceneObject PrizeBlueprint;
    public SceneObject DroppedCoinBlueprint;
    /// <summary>The distance between two dropped coins.</summary>
    public float CoinDropInterval;
    public float CoinDropSize = 2;
    public float BodyPartsThrowForce;
    public SceneObject DieParticle;
    public SceneObject[] AliveSceneObjects = [];
    public Body[] DeadBodyParts = [];
    public Animator Animator;
    /// <summary>The animator's parameter "Speed" during a run.</summary>
    public float AnimatorSpeed;

    /// <summary>Null while it does not run.</summary>
    public Spline? MovementSpline { get; set; }
    /// <summary>Direction from the unit to the bug when the run was triggered.</summary>
    public Vector2 DirectionBetweenPlayer { get; set; }
    /// <summary>The remaining runs.</summary>
    public int RunCount { get; set; }
    /// <summary>Each part's local x and y, and its angle in z.</summary>
    public Dictionary<Body, Vector3> DeadBodyPartInitialTransform { get; } = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        foreach (var part in DeadBodyParts) DeadBodyPartInitialTransform[part] = part.transform.LocalPosition.WithZ(part.transform.Angle);
    }

    public void DestroySpline()
    {
        if (MovementSpline.IsAlive()) Objects.Destroy(MovementSpline.sceneObject);
        MovementSpline = null;
    }
}

public class MNF_BrixAI_TreasureBug : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BrixAI_TreasureBug> _goblinDrillerDS = new();

    public override void OnInstallManifestData(IActor? actor) => _goblinDrillerDS.InstallField(actor);
}
