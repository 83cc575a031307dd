namespace Blastrix;

/// <summary>The player's progress with the rocket. Fuel counts once it has been brought home.</summary>
static class RocketProgress
{
    public static ItemKeyProviderCountPack RequiredFuel => DS_StoryFlowGlobal.GlobalSingle.RequiredFuelToLaunch!;
    public static int Fuel => RequiredFuel.ItemKey.GetCountInDefaultInventory();
    public static bool HasEnoughFuel => Fuel >= RequiredFuel.Count;
    /// <summary>Includes what this run has collected so far.</summary>
    public static bool HasGatheredEnoughFuel =>
        Fuel + GlobalDataSets.GetDataSet<IInventory>("CollectedItems").GetItemCount(RequiredFuel.ItemKey.Key) >= RequiredFuel.Count;

    public static bool IsLaunched => GlobalServices.GetService<IMissionsController>()
        .IsMissionSectionAllMissionsCompleted(DS_StoryFlowGlobal.GlobalSingle.MissionSection_RocketLaunch!);
}
