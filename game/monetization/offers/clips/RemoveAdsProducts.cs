namespace Blastrix;

/// <summary>The products that end the clips between runs. All give the same, and get cheaper with the player's level.</summary>
public class RemoveAdsProducts : DataAsset
{
    /// <summary>One for each of <see cref="BrixStaticContent.RemoveAdsOfferLevels"/>.</summary>
    [Authored] ItemKeyProvider[] _products = [];

    public IReadOnlyList<ItemKeyProvider> Products => _products;

    /// <summary>The level that the player sees, which the offers are named by.</summary>
    public static int ShownLevel => GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel + 1;

    public static int CurrentIndex => Array.FindLastIndex(BrixStaticContent.RemoveAdsOfferLevels, level => level <= ShownLevel);

    /// <summary>The one at the price of the player's level.</summary>
    public ItemKeyProvider Current => _products[CurrentIndex];
}

/// <summary>Makes its actor, a pack card or an offer, sell the end of the clips at the price of the player's level.</summary>
public class State_RemoveAdsProduct : MonoStateComponent
{
    [Authored] RemoveAdsProducts _products;

    protected override void OnEnter()
    {
        base.OnEnter();
        Actor.GetVariable<ItemKeyProvider>().Value = _products.Current;
        if (Actor.TryGetDataSet<DS_BrixIAPItemDisplay>() is { } card) card.NonConsumableKeyPicker.ItemKeyProvider = _products.Current;
    }
}
