namespace Blastrix;

/// <summary>The depths with rewards on each map, and the value of a reward.</summary>
public class DS_DepthRewardGlobal : DataSet<DS_DepthRewardGlobal>
{
    public List<MapDepthReward> DepthRewards = [];
    public GenericKey? RewardPanelKey;
    public SceneObject PointNotificationBlueprint;
    /// <summary>The value of a reward as a share of an average haul, by player level.</summary>
    public AnimationCurve PlayerLevelCurrencyMultiplier = new();

    public bool TryGetMapReward(ItemKeyProvider? map, [NotNullWhen(true)] out MapDepthReward? mapDepthReward) =>
        (mapDepthReward = DepthRewards.Find(entry => entry.Map == map)) is not null;
}

public class MapDepthReward
{
    public ItemKeyProvider Map;
    /// <summary>From top to bottom. Claims are saved by index, so only add new depths at the end of a released map.</summary>
    public List<DepthRewardPack> Rewards = [];

    /// <summary>Returns the deepest reward that has been reached at this depth; null and -1 if there is none.</summary>
    public DepthRewardPack? GetReward(float depth, out int rewardIndex)
    {
        rewardIndex = -1;
        while (rewardIndex + 1 < Rewards.Count && Rewards[rewardIndex + 1].Depth <= depth) rewardIndex++;
        return rewardIndex < 0 ? null : Rewards[rewardIndex];
    }
}

public class DepthRewardPack
{
    /// <summary>In world units; positive is down.</summary>
    [Brief] public int Depth;
}

/// <summary>The last reward that the player has claimed on each map.</summary>
public class DS_DepthRewardPersistent : DataSet
{
    public Dictionary<string, int> DepthRewardIndexes = [];

    public int GetCurrentRewardIndex(ItemKeyProvider map) => DepthRewardIndexes.GetValueOrDefault(map.MinimizedKey, -1);
    public void SetCurrentRewardIndex(ItemKeyProvider map, int index) => DepthRewardIndexes[map.MinimizedKey] = index;
}

public class SOManifest_DepthRewardGlobal : SODataSetManifest
{
    public DSInstaller<DS_DepthRewardGlobal> DepthRewardGlobal = new();
    public DSInstaller<DS_DepthRewardPersistent> DepthRewardPersistent = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        DepthRewardPersistent.DataSet = new();
        return [DepthRewardGlobal, DepthRewardPersistent];
    }
}
