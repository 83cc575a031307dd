namespace Blastrix;

/// <summary>An item that supplies a unit with the bomb it always has.</summary>
public class DS_DefaultBombProvider : DataSet
{
    public ItemKeyProvider UsedBombKey = null!;
    /// <summary>How many bombs a run begins with, before the unit's own multiplier.</summary>
    public int DefaultBombCount = 30;
    /// <summary>Its card where the player chooses a provider.</summary>
    public LoadableReferenceHandlerSceneObject SelectDisplayBlueprint = new();
    /// <summary>Free runs a day for a player who doesn't own it.</summary>
    public int FreeMaxUsage;
    /// <summary>The product that buys it; none if it isn't for sale.</summary>
    public ItemKeyProvider? IAPKey;

    /// <summary>How many bombs an amount of the default-bomb currency is worth.</summary>
    public int GetDefaultBombCurrencyConversion(int defaultCurrencyBombCount) => defaultCurrencyBombCount * DefaultBombCount / 100;
}

/// <summary>The provider that the player has chosen for the default bomb.</summary>
public interface IPlayerDefaultBombService
{
    /// <summary>The old provider and the new one.</summary>
    event Action<ItemKeyProvider?, ItemKeyProvider>? OnSelectedDefaultBombProviderChanged;
    ItemKeyProvider SelectedDefaultBombProvider { get; set; }
    /// <summary>How many bombs the chosen provider gives a run.</summary>
    int InitialDefaultBombCount { get; }
}
