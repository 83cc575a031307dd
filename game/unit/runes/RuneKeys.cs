namespace Blastrix;

/// <summary>Reads the keywords of a rune's item key: type, family, variant, rarity.</summary>
public static class RuneKeys
{
    /// <summary>Returns null for an empty slot or an unknown key.</summary>
    public static ItemKeyProvider? Find(string? key) =>
        !string.IsNullOrEmpty(key) && HInventoryExtensions.TryGetItemKeyProviderFromItemKey(key, out var rune) ? rune : null;

    /// <summary>Only one rune of a family can be slotted.</summary>
    public static string FamilyOf(ItemKeyProvider rune) => rune.KeyWordInfos[1].FinalValue;

    /// <summary>Whether two runes have the same keywords, apart from the last few.</summary>
    public static bool AreOneLine(ItemKeyProvider a, ItemKeyProvider b, int ignoredAtEnd) =>
        a.KeyWordInfos.Count == b.KeyWordInfos.Count
        && a.GetCategories().SkipLast(ignoredAtEnd).SequenceEqual(b.GetCategories().SkipLast(ignoredAtEnd));
}
