namespace Blastrix;

/// <summary>
/// Spends spare coins in the armory on the bomb that brings the most ore for its price. Once a bomb is in stock and upgraded, the next one
/// follows.
/// </summary>
sealed class BuyBombs : Skill
{
    const int Stock = 2;
    /// <summary>The maximum price of an upgrade and of a bomb, as a share of the last haul. After a poor run, the player saves.</summary>
    const float CheapUpgrade = 0.4f, CheapBomb = 0.6f;
    /// <summary>Anything that costs less than this share of all coins is bought without considering savings.</summary>
    const float Trifle = 0.05f;
    /// <summary>With this much Power the core is near, and the player saves for the last upgrades.</summary>
    public const float LastStretch = 900;

    PlayerRound? _visited;

    public override bool IsDue => _visited != Round && IsInMenu && Hands.CanPush("ArmoryTab") && Choice is not null;

    ItemKeyProvider? Choice => PlayerStatus.UnlockedSpecialBombs.Reverse().Where(bomb => WantsUpgrade(bomb) || WantsAnother(bomb))
        .MaxBy(bomb => Player.Memory.WorthOf(bomb) / PriceOf(bomb));

    public override async Task Act()
    {
        _visited = Round;
        var bomb = Choice!;
        var card = $"ArmoryCard_{bomb.MinimizedKey}";
        await Hands.MustPush("ArmoryTab");
        if (await LessonBegins()) return;
        var byKeys = Hands.Uses == PlayerDevices.Keys;
        if (byKeys) await StepTo(card);
        else await Hands.Scroll("ArmoryPanel/Cards/View", $"{card}/Pay", $"{card}/Full");
        if (WantsUpgrade(bomb))
        {
            if (!byKeys) await Hands.MustPush(card);
            if (await LessonBegins()) return;
            await Buy("BombInfo/Pay", $"{bomb.name} upgrade");
        }
        while (WantsAnother(bomb) && Hands.CanPush($"{card}/Pay")) await Buy($"{card}/Pay", bomb.name);
        await Hands.MustPush("ArmoryPanel/Close");
    }

    // The armory opens with its first card, and only the buttons of the selected card have a key.
    async Task StepTo(string card)
    {
        bool IsSelected() =>
            OnScreen.Find(card).Any(found => found.GetComponentsInChildren<Button>(true).Any(button => button.Key != Key.None));
        for (var left = DS_PlayerLogic.GlobalSingle.ArmoryItems.KeyDictionary.Count; left > 0 && !IsSelected(); left--)
        {
            await Hands.Tap(Key.Right);
            await Hands.Wait(0.3f);
        }
    }

    async Task Buy(string button, string goods)
    {
        var coins = PlayerStatus.Coins;
        await Hands.MustPush(button);
        if (PlayerStatus.Coins >= coins) throw new InvalidOperationException($"A click on {button} bought nothing.");
        Round.Bought.Add(goods);
    }

    static int PriceOf(ItemKeyProvider bomb) => bomb.GetDataSet<BuyAbleItemDataset>().GetBuyCostPack(0).Sum(cost => cost.Count);

    static bool IsSaving => PlayerStatus.Power >= LastStretch;

    bool WantsUpgrade(ItemKeyProvider bomb) => !IsSaving
        && Player.Memory.Tried.ContainsKey(bomb.name) && IsCheap(PlayerStatus.UpgradePrice(bomb), CheapUpgrade);

    bool WantsAnother(ItemKeyProvider bomb) => IsCheap(PriceOf(bomb), IsSaving ? 0 : CheapBomb) && bomb.GetCountInDefaultInventory() < Stock
        && bomb.GetDataSet<BuyAbleItemDataset>().IsAffordAble(BRIXPlayerHelper_Upgrade.DefaultInventory, 0);

    bool IsCheap(int? price, float shareOfHaul) => price <= Math.Min(SpareCoins, Math.Max(Round.Haul * shareOfHaul, SpareCoins * Trifle));
}
