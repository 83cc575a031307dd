namespace Blastrix;

/// <summary>The missions, maps and items of the story. Leaving a key empty disables what depends on it.</summary>
public class DS_StoryFlowGlobal : DataSet<DS_StoryFlowGlobal>
{
    public static readonly Vector2 RobotRescuedPosition = new(-10, -25.25f);
    public static readonly Vector2 SonarFoundPosition = new(10, -55);

    // The robot
    public ItemKeyProvider? MissionSection_Robot;
    public ItemKeyProvider? Mission_RescueRobot;
    public ItemKeyProvider? Mission_FindSonar;
    public ItemKeyProvider? Map_RobotRescued;
    public ItemKeyProvider? MiniMapItemKey;
    public ItemKeyProvider? SonarItemKey;

    // The energy cell
    public ItemKeyProvider? MissionSection_EnergyCell;
    public ItemKeyProvider? Map_EnergyCell;
    public float EnergyCellDepth;

    // The fall into Razivod's cave
    public ItemKeyProvider? MissionSection_RazivodFall;
    public ItemKeyProvider? Mission_DefeatRazivod;
    /// <summary>Required to enter the boss cave, because the unit could not fight there without it.</summary>
    public ItemKeyProvider? Ability_FallRequired;
    public float FlyAbilityDepth;

    // The rocket
    public ItemKeyProvider? Mission_FindRocketPot;
    public ItemKeyProvider? Mission_RocketLaunched;
    public ItemKeyProvider? MissionSection_RocketLaunch;
    public ItemKeyProviderCountPack? RequiredFuelToLaunch;

    // The lava gate
    /// <summary>The skin that survives lava.</summary>
    public ItemKeyProvider? Blastrix_LavaGate;
    public ItemKeyProvider? MissionSection_FindLavaBlastrix;
    public ItemKeyProvider? Mission_LavaGatePassed;

    // The core
    public ItemKeyProvider? PathOfCoreMap;
    public ItemKeyProvider? Mission_ReachCore;
    public float PathOfCoreTargetDepth;
    public float RazivodFallDepth;
    public float RazivodFallFakeDepthIncrement;

    public event Action<bool>? OnFallingToRazivodCaveChanged;

    public static float RobotRescuedDepth => -RobotRescuedPosition.Y;
    public static float SonarFoundDepth => -SonarFoundPosition.Y;

    /// <summary>The progress of the long fall, from 0 to 1.</summary>
    public float RazivodFallPercentage { get; set; }

    public bool IsFallingToRazivodCave
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            OnFallingToRazivodCaveChanged?.Invoke(value);
        }
    }
}

/// <summary>What is saved of the story besides its missions.</summary>
public class DS_StoryFlowPersistent : DS_CloudDatabaseSynced
{
    public BoolSyncVar RazivodDialogueShown = new();

    public override string TableName => "Mission";
    public bool BeforeRazivodDialogueShown { get => RazivodDialogueShown.Value; set => RazivodDialogueShown.Value = value; }
}

public class SOManifest_StoryFlowGlobal : SODataSetManifest
{
    public DSInstaller<DS_StoryFlowGlobal> StoryFlowGlobal = new();
    public DSInstaller<DS_StoryFlowPersistent> StoryFlowGlobalPersistent = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        StoryFlowGlobalPersistent.DataSet = new();
        return [StoryFlowGlobal, StoryFlowGlobalPersistent];
    }

    protected override void OnAfterInstallData(IDataSetContext? context)
    {
        base.OnAfterInstallData(context);
        StoryFlowGlobalPersistent.DataSet = GlobalDataSets.GetDataSet<DS_StoryFlowPersistent>();
    }
}

[Toolkit]
public class MNF_StoryFlowPersistent : TemplateSingleDataManifest<DS_StoryFlowPersistent>;
