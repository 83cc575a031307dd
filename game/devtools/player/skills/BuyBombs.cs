namespace Blastrix;

/// <summary>Spends spare coins in the armory: on each new special bomb, then on the one that brings the most ore for its price, and on its upgrades.</summary>
sealed class BuyBombs : Skill
{
    const int Stock = 2;
    /// <summary>The share of the last haul that an upgrade may cost, and that of a bomb. After a poor run, the player saves.</summary>
    const float CheapUpgrade = 0.7f, CheapBomb = 0.6f;

    PlayerRound? visited;

    public override bool IsDue => visited != Round && IsInMenu && Hands.CanPush("ArmoryTab") && Favourite is { } bomb && (WantsUpgrade(bomb) || WantsAnother(bomb));

    ItemKeyProvider? Favourite => PlayerStatus.UnlockedSpecialBombs.Reverse().MaxBy(bomb => Player.Memory.WorthOf(bomb) / PriceOf(bomb));

    public override async Task Act()
    {
        visited = Round;
        var bomb = Favourite!;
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

    // The armory opens on its first card, and only the selected card's buttons have a key.
    async Task StepTo(string card)
    {
        bool IsSelected() => OnScreen.Find(card).Any(found => found.GetComponentsInChildren<Button>(true).Any(button => button.Key == Key.Space));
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

    bool WantsUpgrade(ItemKeyProvider bomb) =>
        Player.Memory.Tried.ContainsKey(bomb.name) && PlayerStatus.UpgradePrice(bomb) <= Math.Min(SpareCoins, Round.Haul * CheapUpgrade);

    bool WantsAnother(ItemKeyProvider bomb) =>
        PriceOf(bomb) <= Round.Haul * CheapBomb && bomb.GetCountInDefaultInventory() < Stock && SpareCoins == PlayerStatus.Coins
        && bomb.GetDataSet<BuyAbleItemDataset>().IsAffordAble(BRIXPlayerHelper_Upgrade.DefaultInventory, 0);
}
