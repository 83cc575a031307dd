/*
 * Keeps the settings and the running velocity that locomotion states share through the actor. The
 * two manifests install these settings together with play data, and differ only in the type of
 * that play data.
 */
namespace Norvane;

/// <summary>How a character's speed affects its locomotion animation.</summary>
public class TarvosAnimatedMoveDataSet : DataSet
{
    [Authored] float _animSpeedHandlingStartingMagnitudeComparison = 1;
    [Authored] float _minAnimSpeed = 1;
    [Authored] float _maxAnimSpeed = 2;
    [Authored] bool _useAnimationLerp;
    [Authored] float _animationLerpSpeed = 10;

    /// <summary>Above this movement speed, the animation is accelerated.</summary>
    public float AnimSpeedHandlingStartingMagnitudeComparison => _animSpeedHandlingStartingMagnitudeComparison;
    public float MinAnimSpeed => _minAnimSpeed;
    public float MaxAnimSpeed => _maxAnimSpeed;
    public bool UseAnimationLerp { get => _useAnimationLerp; set => _useAnimationLerp = value; }
    /// <summary>
    /// Multiplied by the frame's delta and limited to 0 to 1: a speed of 10 and a delta of 0.02
    /// cover 0.2 of the remaining way per update.
    /// </summary>
    public float AnimationLerpSpeed { get => _animationLerpSpeed; set => _animationLerpSpeed = value; }
    /// <summary>
    /// TarvosMoveAnimation2DState writes this and, when smoothing, starts its next step from it, so
    /// the value must survive between updates.
    /// </summary>
    public Vector3 AnimationRelativeVelocity { get; set; }
}

public class TarvosAnimatedMovementManifest : MBDataSetManifest
{
    [Authored] DSInstaller<TarvosAnimPlayDataSet> _playData = new();
    [Authored] DSInstaller<TarvosAnimatedMoveDataSet> _animatedMoveData = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _playData.InstallField(actor);
        _animatedMoveData.InstallField(actor);
    }
}

/// <summary>For locomotion that blends its clips by direction.</summary>
public class MoltraAnimatedMovementManifest : MBDataSetManifest
{
    [Authored] DSInstaller<Mixer2DAnimationDataSet> _playData = new();
    [Authored] DSInstaller<TarvosAnimatedMoveDataSet> _animatedMoveData = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _playData.InstallField(actor);
        _animatedMoveData.InstallField(actor);
    }
}
