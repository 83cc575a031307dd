namespace Blastrix;

/// <summary>
/// Puts the player's first rune into the first slot of the unit panel. The other slots stay empty until the core is near: the prices before
/// that are for players who don't care about runes.
/// </summary>
sealed class SlotRunes : Skill
{
    static readonly (string Rune, string Slot, float LeastPower)[] _plan =
        [("SparkRune", "Slot1", 0), ("PennyRune", "Slot2", BuyBombs.LastStretch), ("SatchelRune", "Slot3", BuyBombs.LastStretch)];

    IEnumerable<(string Rune, string Slot, float LeastPower)> Due => _plan.Where(one => !Player.Memory.Tried.ContainsKey(one.Rune)
        && PlayerStatus.Power >= one.LeastPower && Assets.Find<ItemKeyProvider>(one.Rune)!.GetDataSet<DS_LockedItem>().IsUnlocked);

    public override bool IsDue => IsInMenu && Due.Any();

    public override async Task Act()
    {
        var (rune, slot, _) = Due.First();
        Player.Memory.Tried[rune] = 1;
        await OpenUpgrades();
        if (await LessonBegins()) return;
        if (await Hands.Push($"{slot}/Empty"))
        {
            await Hands.MustPush($"{rune}/Use");
            Round.Unlocked.Add(rune);
        }
        await Hands.MustPush("UpgradePanel/Close");
    }
}
