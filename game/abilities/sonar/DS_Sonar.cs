namespace Blastrix;

/// <summary>The look, length and sounds of a sonar pulse.</summary>
public class DS_Sonar : DataSet
{
    public Timer DurationTimer = new();
    /// <summary>The wave's diameter in world units, at its end and at its start.</summary>
    public float MaxScale = 14, StartScale = 1;
    public SonarWaveRenderer RegularSonar, VIPSonar;
    /// <summary>With the VIP perk: the shares of the pulse at which the regular wave ends and the VIP wave starts.</summary>
    public float RegularSonarEndIfVIPExist, VIPSonarStartIfVIPExist;
    public SonarSoundData RegularSonarSound = new(), VipSonarSound = new(), DetectSound = new();
}

public class SonarSoundData
{
    public AudioClip? SonarSound;
    public float Volume = 1, Pitch = 1;
}

public class MNF_Sonar : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_Sonar> _radar = new();

    public override void OnInstallManifestData(IActor? actor) => _radar.InstallField(actor);
}

public class SonarAbilityProperty : ActiveAbilityProperty
{
    /// <summary>Not used: the wave uses <see cref="DS_Sonar.MaxScale"/>.</summary>
    public float MaxScale = 14;
}

public class SOContext_AbilityItem_Sonar : SOContext_AbilityItemBase<SonarAbilityProperty>;
