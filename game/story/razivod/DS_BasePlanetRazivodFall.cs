namespace Blastrix;

/// <summary>The parts and lines of the chapter in Razivod's cave.</summary>
public class DS_BasePlanetRazivodFall : DataSet
{
    /// <summary>These two are shown while the fight is still to come.</summary>
    public SceneObject BlockingGO = null!, ExplosionForbiddingArea = null!;
    /// <summary>The effect on a unit that lands without wings.</summary>
    public SceneObject DamageBlueprint = null!;
    public StoryAIModel AIModel = null!;
    public SceneObject AIModelParent = null!;
    public Trigger2DFilter FloorTriggerFilter = null!;
    public Actor RazivodFightController = null!;
    /// <summary>Runs after the victory.</summary>
    public Actor RebasePlatformConnection = null!;
    public BossFightGunSwitcher GunSwitcher = null!;
    public RazivodAreaSpeedyFall SpeedyFall = null!;
    public BossFountain RazivodReward = null!;
    public ItemKeyProvider FallPassedMission = null!;
    /// <summary>The group that holds the boss.</summary>
    public GenericKey RazivodKey = null!;
    public BrixDialogue[] FirstMeetDialogues = [];
    public BrixDialogue BlockedDialogue = new(), BeforeRazivodFightDialogue = new(), RazivodDefeatedDialogue = new();
}

public class MNF_BasePlanetRazivodFall : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BasePlanetRazivodFall> _razivodFall = new();

    public override void OnInstallManifestData(IActor? actor) => _razivodFall.InstallField(actor);
}
