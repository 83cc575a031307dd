namespace Blastrix;

/// <summary>The widgets of a map's card.</summary>
public class DS_MapDisplay : DataSet
{
    public Button? Button_Toggle;
    public Button Button_Claim;
    public Button Button_Teleport;
    /// <summary>Replaces the travel button for the current map.</summary>
    public Button Button_SelectedMap;
    public Progressor DiscoveryProgressor;
    public Label[] ProgressTexts = [];
    public MapDisplayRewardPoint[] Stars = [];
    public MapStatisticDisplay MineDiscovery, BlastrixDiscovery, ChestDiscovery, HiddenTileDiscovery;
    public SceneObject HasMissionNotification, HasClaimableNotification;
    public Image BadgeImage;
    public Button? Button_IAPPurchase;
    bool _hasAnyClaimableReward;

    public event Action<bool>? onHasAnyClaimableRewardChanged;

    /// <summary>The share of the map's items that the player has found.</summary>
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
    /// <summary>Highlights the next star.</summary>
    public Animator InCompleteStarTargetAnimator;

    public void SetStarState(StarState state, IRewardIndexCollectProvider provider, ItemKeyProviderCountPackArray selfRewards)
    {
        if (!Enum.IsDefined(state)) throw new ArgumentOutOfRangeException(nameof(state));
        Configure(transform.SiblingIndex, provider, state == StarState.Achieved, selfRewards);
        InCompleteStarTargetAnimator.enabled = state == StarState.InProgress;
    }
}

/// <summary>Shows how many items of one kind the player has found on a map.</summary>
public class MapStatisticDisplay : Component
{
    [Authored] Label _statProgress;

    public void SetStatistic(int total, int current) => _statProgress.Text = $"{current}/{total}";
}
