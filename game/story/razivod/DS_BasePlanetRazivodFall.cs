namespace Blastrix;

/// <summary>The parts and lines of the chapter in Razivod's cave.</summary>
public class DS_BasePlanetRazivodFall : DataSet
{
    /// <summary>These two are active until the boss is defeated.</summary>
    public SceneObject BlockingGO, ExplosionForbiddingArea;
    /// <summary>The damage to a unit that lands without wings.</summary>
    public SceneObject DamageBlueprint;
    public StoryAIModel AIModel;
    public SceneObject AIModelParent;
    public Trigger2DFilter FloorTriggerFilter;
    public Actor RazivodFightController;
    /// <summary>Runs after the victory.</summary>
    public Actor RebasePlatformConnection;
    public BossFightGunSwitcher GunSwitcher;
    public RazivodAreaSpeedyFall SpeedyFall;
    public BossFountain RazivodReward;
    public ItemKeyProvider FallPassedMission;
    /// <summary>The group that contains the boss.</summary>
    public GenericKey RazivodKey;
    public BrixDialogue[] FirstMeetDialogues = [];
    public BrixDialogue BlockedDialogue = new(), BeforeRazivodFightDialogue = new(), RazivodDefeatedDialogue = new();
}

public class MNF_BasePlanetRazivodFall : TemplateSingleDataManifest<DS_BasePlanetRazivodFall>;
