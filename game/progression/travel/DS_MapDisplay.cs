namespace Blastrix;

/// <summary>The widgets of a map's card.</summary>
public class DS_MapDisplay : DataSet
{
    public Button? Button_Toggle;
    public Button Button_Claim = null!;
    public Button Button_Teleport = null!;
    /// <summary>Stands in for the travel button on the map that the player is on.</summary>
    public Button Button_SelectedMap = null!;
    public Progressor DiscoveryProgressor = null!;
    public Label[] ProgressTexts = [];
    public MapDisplayRewardPoint[] Stars = [];
    public MapStatisticDisplay MineDiscovery = null!, BlastrixDiscovery = null!, ChestDiscovery = null!, HiddenTileDiscovery = null!;
    public SceneObject HasMissionNotification = null!, HasClaimableNotification = null!;
    public Image BadgeImage = null!;
    public Button? Button_IAPPurchase;
    bool _hasAnyClaimableReward;

    public event Action<bool>? onHasAnyClaimableRewardChanged;

    /// <summary>The share of the map's finds that the player has made.</summary>
    public float MapProgress { get; set; }

    public bool HasAnyClaimableReward
    {
        get => _hasAnyClaimableReward;
        set => Change(ref _hasAnyClaimableReward, value, onHasAnyClaimableRewardChanged);
    }

    public IEnumerable<MapStatisticDisplay> GetProgressors() => [MineDiscovery, HiddenTileDiscovery, BlastrixDiscovery, ChestDiscovery];
}

public class MNF_MapDisplay : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MapDisplay> _mapDisplay = new();

    public override void OnInstallManifestData(IActor? actor) => _mapDisplay.InstallField(actor);
}

/// <summary>A star on a map's card. Its index is its position among its siblings.</summary>
public class MapDisplayRewardPoint : IndexedRewardPoint
{
    public enum StarState { Achieved = 0, NotAchieved = 1, InProgress = 2 }

    /// <summary>The map progress at which the star is reached.</summary>
    public float StarProgress;
    /// <summary>Draws attention to the next star.</summary>
    public Animator InCompleteStarTargetAnimator = null!;

    public void SetStarState(StarState state, IRewardIndexCollectProvider provider, ItemKeyProviderCountPackArray selfRewards)
    {
        if (!Enum.IsDefined(state)) throw new ArgumentOutOfRangeException(nameof(state));
        Configure(transform.SiblingIndex, provider, state == StarState.Achieved, selfRewards);
        InCompleteStarTargetAnimator.enabled = state == StarState.InProgress;
    }
}

/// <summary>How many of one kind of find the player has made on a map.</summary>
public class MapStatisticDisplay : Component
{
    [Authored] Label _statProgress = null!;

    public void SetStatistic(int total, int current) => _statProgress.Text = $"{current}/{total}";
}
