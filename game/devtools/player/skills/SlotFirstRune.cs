namespace Blastrix;

/// <summary>Puts the player's first rune into the first slot of the unit panel.</summary>
sealed class SlotFirstRune : Skill
{
    const string Rune = "SparkRune";

    public override bool IsDue => !Player.Memory.Tried.ContainsKey(Rune) && IsInMenu
        && Assets.Find<ItemKeyProvider>(Rune)!.GetDataSet<DS_LockedItem>().IsUnlocked;

    public override async Task Act()
    {
        Player.Memory.Tried[Rune] = 1;
        await Hands.MustPush("UpgradeButton");
        if (await LessonBegins()) return;
        if (await Hands.Push("Slot1/Empty"))
        {
            await Hands.MustPush($"{Rune}/Use");
            Round.Unlocked.Add(Rune);
        }
        await Hands.MustPush("UpgradePanel/Close");
    }
}
