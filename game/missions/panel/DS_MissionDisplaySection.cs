namespace Blastrix;

/// <summary>The parts of one section in the mission panel.</summary>
public class DS_MissionDisplaySection : DataSet
{
    /// <summary>The missions, in display order. The panel sets it before the section begins.</summary>
    [MayBeOmitted] public ItemRepresentationList RepresentationList;
    /// <summary>The parent of the cells, with a vertical layout.</summary>
    public SceneObject MissionContent;
    public Label NameText;
    public Label DescriptionText;
    public Label CompleteCountText;
    public SceneObject Container_AllMissionsCompletedAndCollected;
    public SceneObject ButtonsContainer;
    public Button MissionInProgressButton;
    public Button ClaimButton;
    public Button TeleportToMapButton;
    public Label RewardText;
    public Image RewardImage;
    public CanvasParticles CollectParticle;

    /// <summary>Raised when all cells have been spawned.</summary>
    [RunTime] public Action? OnMissionInstancesUpdated;

    /// <summary>The cell of each mission, in spawn order.</summary>
    public OrderedDictionary<ItemKeyProvider, IActor> MissionInstances { get; } = [];
}

public class MNF_MissionDisplaySection : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MissionDisplaySection> _displayMission = new();

    public override void OnInstallManifestData(IActor? actor) => _displayMission.InstallField(actor);
}

/// <summary>Base class for the behaviours of a section.</summary>
public abstract class MissionSectionBehaviour : ActorBehaviour
{
    [Authored] DSGetter<DS_MissionDisplaySection> _displaySection = new();
    [Authored] DSVarGetter<ItemKeyProvider> _itemKey = new();

    protected DS_MissionDisplaySection Display => _displaySection.Required;
    protected DS_MissionSection Section => _itemKey.Value.GetDataSet<DS_MissionSection>();
    protected IMissionsClaimedInfoProvider Claims => _itemKey.Value.GetDataSet<IMissionsClaimedInfoProvider>();

    /// <summary>The spawned missions with an unclaimed reward.</summary>
    protected IEnumerable<DS_MissionItem> Waiting =>
        MissionUtility.GetCompletedAndNotCollectedMissionList(Display.MissionInstances.Keys, Claims).Select(ItemOf);

    /// <summary>The spawned missions that are not completed.</summary>
    protected IEnumerable<DS_MissionItem> Unfinished => Display.MissionInstances.Keys.Select(ItemOf).Where(item => !item.IsCompleted);

    protected override void OnRegisterActor()
    {
        _displaySection.GetDataSet(Actor);
        _itemKey.GetDataSet(Actor);
    }

    protected static DS_MissionItem ItemOf(ItemKeyProvider mission) => mission.GetDataSet<DS_MissionItem>();

    /// <summary>Returns one pack for each kind of reward, in the order of the missions.</summary>
    protected static ItemKeyProviderCountPack[] SumRewards(IEnumerable<DS_MissionItem> missions) =>
    [
        .. missions.Select(mission => mission.Reward!).GroupBy(reward => reward.ItemKey)
            .Select(kind => new ItemKeyProviderCountPack(kind.Key, kind.Sum(reward => reward.Count))),
    ];
}
