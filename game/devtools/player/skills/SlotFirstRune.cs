namespace Blastrix;

/// <summary>Puts the first rune that the player gets into the first slot of the unit panel.</summary>
sealed class SlotFirstRune : Skill
{
    const string Rune = "SparkRune";

    bool isDone;

    public override bool IsDue => !isDone && IsInMenu && Assets.Find<ItemKeyProvider>(Rune)!.GetDataSet<DS_LockedItem>().IsUnlocked;

    public override async Task Act()
    {
        isDone = true;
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
