namespace Blastrix;

/// <summary>The depth marks of each map, and what one of them pays.</summary>
public class DS_DepthRewardGlobal : DataSet<DS_DepthRewardGlobal>
{
    public List<MapDepthReward> DepthRewards = [];
    public GenericKey? RewardPanelKey;
    public SceneObject PointNotificationBlueprint;
    /// <summary>From the player level to the share of an ordinary haul that one mark pays.</summary>
    public AnimationCurve PlayerLevelCurrencyMultiplier = new();

    public bool TryGetMapReward(ItemKeyProvider? map, [NotNullWhen(true)] out MapDepthReward? mapDepthReward) =>
        (mapDepthReward = DepthRewards.Find(entry => entry.Map == map)) is not null;
}

public class MapDepthReward
{
    public ItemKeyProvider Map;
    /// <summary>From the top down. Claims are saved by index, so a released map only gets marks below its last one.</summary>
    public List<DepthRewardPack> Rewards = [];

    /// <summary>Returns the deepest mark at or above the depth; null and -1 if there is none.</summary>
    public DepthRewardPack? GetReward(float depth, out int rewardIndex)
    {
        rewardIndex = -1;
        while (rewardIndex + 1 < Rewards.Count && Rewards[rewardIndex + 1].Depth <= depth) rewardIndex++;
        return rewardIndex < 0 ? null : Rewards[rewardIndex];
    }
}

public class DepthRewardPack
{
    /// <summary>In world units, positive downwards.</summary>
    [Brief] public int Depth;
}

/// <summary>The last mark that the player has claimed on each map.</summary>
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
