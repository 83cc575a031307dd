namespace Blastrix;

/// <summary>
/// Advances the tutorial for special bombs when the bomb is unlocked and when it is used. If the player runs out of default bombs before
/// that, it gives the experience for the level that unlocks it.
/// </summary>
public class Tutorial_SpecialBomb : Actor
{
    /// <summary>The minimum number that the player gets.</summary>
    public const int TrialCount = 3;
    const int FewDefaultBombs = 14, RewardCharges = 10;

    ItemLock? _watchedLock;
    DS_Blastrix? _watchedUnit;

    public static DS_Tutorial Tutorial => DS_Tutorial.GlobalSingle;
    public static DS_TutorialPersistent TutorialPersistent => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
    public static ItemKeyProvider Bomb => Tutorial.FirstUnlockedSpecialBomb!;

    public static bool IsUsableHere => GlobalDataSets.GetOrAddDataset<DS_BlastrixUsageModificationZones>()
        .IsCapableOfUsing(BRIXPlayerHelper_Blastrix.MovementTransform.Position.XY(), Bomb);

    static IInventory Inventory => GlobalDataSets.GetDataSet<IInventory>();

    static SpecialBombTutorialStage Stage
    {
        get => TutorialPersistent.SpecialBombStage;
        set => TutorialPersistent.SpecialBombStage = value;
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        var (locked, isOwned) = (Bomb.GetDataSet<DS_LockedItem>(), Inventory.GetItemCount(Bomb) > 0);
        if (Stage != SpecialBombTutorialStage.WaitingRequiredLevel)
        {
            if (!locked.IsUnlocked) locked.Lock!.Unlock();
            if (Stage == SpecialBombTutorialStage.UseBomb && !isOwned) Inventory.SetItemCount(Bomb, TrialCount, saveImmediately: false);
        }
        else if (locked.IsUnlocked) Stage = isOwned ? SpecialBombTutorialStage.UseBomb : SpecialBombTutorialStage.BuyBomb;
        else (_watchedLock = locked.Lock!).OnCompletedFirstTime += OnUnlocked;
        BrixGameStateProvider.onGameStateChanged += OnGameStateChanged;
    }

    protected override void OnStop()
    {
        base.OnStop();
        Unsubscribe();
    }

    protected override void OnBeingDestroyed()
    {
        base.OnBeingDestroyed();
        Unsubscribe();
    }

    static void OnUnlocked(string key)
    {
        if (Stage == SpecialBombTutorialStage.WaitingRequiredLevel) Stage = SpecialBombTutorialStage.BuyBomb;
    }

    void OnGameStateChanged(BlastrixGameState old, BlastrixGameState state)
    {
        if (Stage is not (SpecialBombTutorialStage.UseBomb or SpecialBombTutorialStage.WaitingRequiredLevel)) return;
        Watch(state == BlastrixGameState.Release ? BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset : null);
    }

    void OnBlastrixUsedBomb(BlastrixUseBombRequestArgs use)
    {
        if (use.UsedBombItemKeyProvider is not { } used) return;
        if (used == Bomb)
        {
            Stage = SpecialBombTutorialStage.Completed;
            Unsubscribe();
            Inventory.AddItem(DS_BlastrixCurrencyProvider.DefaultBombKey, RewardCharges, saveImmediately: false);
        }
        else if (Stage == SpecialBombTutorialStage.WaitingRequiredLevel && TutorialPersistent.InitialStage == InitialTutorialStage.Completed
            && used == BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb && Inventory.GetItemCount(used) <= FewDefaultBombs)
        {
            var exp = GlobalServices.GetService<IPlayerExpService>();
            if (exp.TotalExpRequirementToNextLevel - exp.ExpCountInLevel is > 0 and var missing) exp.AddExp(missing + 1);
        }
    }

    void Watch(DS_Blastrix? unit)
    {
        _watchedUnit?.onBlastrixUsedUsableItem -= OnBlastrixUsedBomb;
        _watchedUnit = unit;
        _watchedUnit?.onBlastrixUsedUsableItem += OnBlastrixUsedBomb;
    }

    void Unsubscribe()
    {
        BrixGameStateProvider.onGameStateChanged -= OnGameStateChanged;
        _watchedLock?.OnCompletedFirstTime -= OnUnlocked;
        Watch(null);
    }
}
