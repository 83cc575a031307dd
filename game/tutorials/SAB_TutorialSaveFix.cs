namespace Blastrix;

/// <summary>Marks tutorials as completed if the rest of the save shows that the player has passed them.</summary>
public class SAB_TutorialSaveFix : AmbrelApplicationBehaviour
{
    const string Prefix = "#TUTORIAL_SAVE_FIX | ";
    const int LastLevelOfPowerLesson = 3;

    [Authored] ItemRepresentationList _abilityList;
    /// <summary>Every player owns the first one.</summary>
    [Authored] ItemRepresentationList _baseList;

    static int PlayerLevel => GlobalDataSets.TryGetDataSet<DS_PlayerExpGlobalPersistent>(out var exp) ? exp.PlayerLevel : 0;

    public override void OnApplicationInjected(bool wasInjected)
    {
        base.OnApplicationInjected(wasInjected);
        Fix();
    }

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        Fix();
    }

    public void Fix()
    {
        var progress = GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
        if (progress.InitialStage == InitialTutorialStage.MoveAndDig && HasPlayedBefore())
        {
            Log.Info(Prefix + "Marking tutorial as completed.");
            progress.InitialStage = InitialTutorialStage.Completed;
        }

        if (progress.PowerUpgradeUnlocked || PlayerLevel <= LastLevelOfPowerLesson) return;
        Log.Info(Prefix + "Player level is greater than 3, unlocking power upgrade.");
        progress.PowerUpgradeStage = PowerUpgradeTutorialStage.Completed;
    }

    bool HasPlayedBefore()
    {
        Log.Info(Prefix + "Checking if tutorial can be marked as completed...");
        var signs = SignsOfEarlierPlay().ToArray();
        foreach (var sign in signs) Log.Info(Prefix + sign);
        return signs.Length > 0;
    }

    IEnumerable<string> SignsOfEarlierPlay()
    {
        GlobalDataSets.TryGetDataSet<IInventory>(out var inventory);
        bool Owns(ItemKeyProvider? item) => item is not null && inventory?.GetItemCount(item) > 0;

        if (PlayerLevel > 0) yield return "Player level is greater than 0, marking tutorial as played before.";
        if (GlobalDataSets.TryGetDataSet<DS_PlayerLogic>(out var logic) && ItemsOf(logic.ArmoryItems).FirstOrDefault(Owns) is { } bomb)
            yield return "Found armory item in inventory: " + bomb.Key;
        if (GlobalDataSets.TryGetDataSet<DS_BlastrixAttributes>(out var attributes)
            && Owns(attributes.GetAttribute(BlastrixAttributeType.Power)))
            yield return "Found power attribute in inventory, marking tutorial as played before.";
        if (FindUnlockedAbility() is { } ability) yield return "Found unlocked ability: " + ability.Key;

        if (inventory is null) Log.Error(Prefix + "Inventory dataset not found while checking tutorial completion.");
        else if (ItemsOf(_baseList).Skip(1).FirstOrDefault(Owns) is { } laterBase)
            yield return "Found base item in inventory: " + laterBase.Key;
    }

    ItemKeyProvider? FindUnlockedAbility()
    {
        try { return _abilityList.Pairs.Find(pair => pair.DataContext!.GetDataSet<DS_LockedItem>().IsUnlocked).KeyProvider; }
        catch (Exception error)
        {
            Log.Error($"{Prefix}Error while checking abilities: {error}");
            return null;
        }
    }

    static IEnumerable<ItemKeyProvider?> ItemsOf(ItemRepresentationList list) => list.Pairs.Select(pair => pair.KeyProvider);
}
