namespace Blastrix;

/// <summary>Complete while the inventory contains enough of an item. Only use it for items that are never spent.</summary>
public class Mission_InventoryContains() : ItemCountMission("Have <item_count> <item_name>"), IUnlockableMission
{
    protected override int Count => Inventory.GetItemCount(MissionItem.ItemKey.Key);
    protected override string TargetText => ((long)Target).FormatNumber();

    static IInventory Inventory => GlobalDataSets.GetDataSet<IInventory>();

    public void Unlock()
    {
        if (!IsCompleted()) Inventory.SetItemCount(MissionItem.ItemKey.Key, Target, saveImmediately: true);
    }
}

public class Mission_IntVariableBigger() : CountMission("LEVEL", "")
{
    [Authored] DSVarGetter<int> _variable = new();
    public int UnlockLevel;

    protected override int Count => _variable.Get(null)!.Value;
    protected override int Target => UnlockLevel;
}

public class Mission_PlayerLevel() : CountMission("Reach level <level>")
{
    /// <summary>Starts at 0, also in the mission's texts. Everywhere else, the displayed level is one higher.</summary>
    public int RequiredPlayerLevel;

    protected override int Count => GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel;
    protected override int Target => RequiredPlayerLevel;

    protected override string Fill(string text) => text.Replace("<level>", $"{Target}");
}

/// <summary>Complete from a number of days after the first launch.</summary>
public class Mission_BattlePassDay() : CountMission("DAY", "")
{
    [Authored] DSGetter<ICoreApplicationPersistentDataSet> _applicationPers = DSGetter<ICoreApplicationPersistentDataSet>.SingleGlobal();
    public int UnlockDay;

    protected override int Count => _applicationPers.GetDataSet(null)!.DaysPassedSinceFirstLaunch;
    protected override int Target => UnlockDay;

    public override string GetProgressText() => $"{Target - Count} Days";
}

public class Mission_SectionUnlocked() : CountMission("Unlock <section>", "Unlock <section> mission section")
{
    public SOContext_MissionSection? MissionSection;

    // Read the data directly: the service checks missions while it begins, before it is registered.
    protected override int Count => MissionSection?.GetDataSet<DS_MissionSectionPersistent>().IsUnlocked == true ? 1 : 0;
    protected override int Target => 1;

    public override string GetProgressText() => IsCompleted() ? "Unlocked" : "Locked";

    protected override string Fill(string text) =>
        text.Replace("<section>", MissionSection?.MissionSection?.SectionName is { Length: > 0 } name ? name : "section");
}

/// <summary>Requires a depth on any map. The record is only updated when a run ends.</summary>
public class Mission_ReachDepth : IMission
{
    /// <summary>In metres.</summary>
    public float TargetDepth = 100;
    public string MissionLabel = "Reach <depth>m depth";
    public string MissionDescription = "Reach at least <depth> meters depth";

    public bool IsCompleted() => GetCurrentProgress() >= TargetDepth;
    public float GetTargetProgress() => TargetDepth;
    public string GetName() => Fill(MissionLabel);
    public string GetDescription() => Fill(MissionDescription);
    public string GetProgressText() => this.DepthProgress();

    public float GetCurrentProgress() =>
        GlobalDataSets.TryGetDataSet<DS_PlayerStatsPersistent>(out var stats) ? MissionStats.InMetres(stats.MaxDepth) : 0;

    string Fill(string text) => text.Replace("<depth>", $"{TargetDepth.RoundToInt()}");
}

/// <summary>Requires the depth of the core, in world units, whether or not the player has seen the ending.</summary>
public class Mission_ReachCoreBadge : IMission
{
    public string MissionLabel = "Reach the core";
    public string MissionDescription = "Reach the target depth of the Path of Core map";

    public bool IsCompleted() => GetCurrentProgress() >= GetTargetProgress();
    public float GetTargetProgress() => Mission_ReachCore.CoreDepth;
    public float GetCurrentProgress() => MissionStats.DepthIn(DS_StoryFlowGlobal.GlobalSingle.PathOfCoreMap);
    public string GetName() => MissionLabel;
    public string GetDescription() => MissionDescription;
    public string GetProgressText() => this.DepthProgress();
}
