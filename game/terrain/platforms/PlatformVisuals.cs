/*
 * Attaches the authored data of a repaired or ruined platform to its actor, so that the platform's
 * states can look it up there or through the chain of users. The data sets hold references and
 * settings, and the states do the work.
 */
namespace Blastrix;

/// <summary>The visuals of a repaired platform.</summary>
public class Actor_PlatformEstablished : CoreActor
{
    [Authored] DS_PlatformEstablished _platform = new();

    public SceneObject? Darkness => _platform.RebaseDarkness;
    public AnimationCurve DarknessFadeInCurve => _platform.RebaseDarknessFadeInCurve;
    public AnimationCurve DarknessFadeOutCurve => _platform.RebaseDarknessFadeOutCurve;
    public float DarknessFadeInDuration => _platform.RebaseDarknessDuration;
    public float DarknessFadeOutDuration => _platform.RebaseDarknessFadeOutDuration;
    public SceneObject? RebasePump => _platform.RebasePump;

    protected override void OnInitialize()
    {
        // Set before the base initialization, so that the data is in place for whatever runs
        // there.
        SetDataSet(_platform);
        base.OnInitialize();
    }
}

public class DS_PlatformEstablished : PlatformMachinery
{
    public List<PlatformModuleData> PlatformModules = [];

    public Transform Pump => RebasePump!.transform;
    /// <summary>
    /// The lift's local height. Setting it leaves x and z unchanged, and both directions need an
    /// assigned pump object.
    /// </summary>
    public float PumpHeight { get => Pump.LocalPosition.Y; set => Pump.LocalPosition = Pump.LocalPosition with { Y = value }; }

    protected override IEnumerable<PlatformModuleData> Modules => PlatformModules;
}

/// <summary>The visuals of a platform in ruins.</summary>
public class Actor_PlatformNotEstablished : CoreActor
{
    [Authored] DS_PlatformNotEstablished _platform = new();

    protected override void OnInitialize()
    {
        SetDataSet(_platform);
        base.OnInitialize();
    }
}

public class DS_PlatformNotEstablished : DataSet
{
    public PlatformEstablishAnimation? EstablishAnimation;
}
