namespace Blastrix;

/// <summary>Reads the keywords in a rune's item key: type, family, variant, rarity.</summary>
public static class RuneKeys
{
    /// <summary>Returns null for an empty slot or an unknown key.</summary>
    public static ItemKeyProvider? Find(string? key) =>
        !string.IsNullOrEmpty(key) && HInventoryExtensions.TryGetItemKeyProviderFromItemKey(key, out var rune) ? rune : null;

    /// <summary>Only one rune of a family can be in a slot.</summary>
    public static string FamilyOf(ItemKeyProvider rune) => rune.KeyWordInfos[1].FinalValue;

    /// <summary>Returns whether two runes have the same keywords, except for the last ones.</summary>
    public static bool AreOneLine(ItemKeyProvider a, ItemKeyProvider b, int ignoredAtEnd) =>
        a.KeyWordInfos.Count == b.KeyWordInfos.Count
        && a.GetCategories().SkipLast(ignoredAtEnd).SequenceEqual(b.GetCategories().SkipLast(ignoredAtEnd));
}
