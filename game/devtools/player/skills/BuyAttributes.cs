namespace Blastrix;

/// <summary>Buys Power, bombs and Cargo in the unit panel: the cheapest first, but prefers what limited the last run.</summary>
sealed class BuyAttributes : Skill
{
    /// <summary>An upgrade that the last run needed may cost this many times as much as the others.</summary>
    const float Urge = 1.6f;
    const float NearTheLine = 12;

    PlayerRound? _visited;

    static DS_TutorialPersistent Tutorial => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();

    public override bool IsDue => _visited != Round && IsInMenu && Tutorial.InitialStage == InitialTutorialStage.Completed
        && Choose() is not null;

    public override async Task Act()
    {
        await OpenUpgrades();
        _visited = Round;
        if (await LessonBegins()) return;
        // After a run that needed a better shell, the panel opens at the shells.
        if (OnScreen.FindShowing("UpgradePanel/Skins").Any())
        {
            await Hands.Wait(0.5f); // the tabs are still rising
            await Hands.MustPush("UpgradePanel/AttributesTab");
        }
        while (Choose() is var (card, item))
        {
            var level = item.GetCountInDefaultInventory();
            await Hands.MustPush($"UpgradePanel/{card}/Buy");
            if (item.GetCountInDefaultInventory() != level + 1)
                throw new InvalidOperationException($"A click on {card} did not buy one step.");
            Round.Bought.Add(card);
        }
        await Hands.MustPush("UpgradePanel/Close");
    }

    /// <summary>Null while the player saves up for an upgrade.</summary>
    (string Card, ItemKeyProvider Item)? Choose()
    {
        List<(string Card, ItemKeyProvider Item, bool WasNeeded)> cards =
            [("BombCount", BRIXPlayerHelper_Upgrade.CountKey, Round.Ending == RunEnding.OutOfBombs)];
        if (Tutorial.PowerUpgradeUnlocked)
            cards.Insert(0, ("Power", BRIXPlayerHelper_Upgrade.PowerKey,
                Player.Mine.IsNearCore || Player.Mine.Deepest > PlayerStatus.TooWeakDepth - NearTheLine));
        if (Tutorial.CargoUpgradeUnlocked)
            cards.Add(("Cargo", BRIXPlayerHelper_Upgrade.CargoKey, Round.Ending == RunEnding.CargoFull));

        var wish = cards.MinBy(card => PlayerStatus.UpgradePrice(card.Item) / (card.WasNeeded ? Urge : 1) ?? float.MaxValue);
        return PlayerStatus.UpgradePrice(wish.Item) <= SpareCoins ? (wish.Card, wish.Item) : null;
    }
}
