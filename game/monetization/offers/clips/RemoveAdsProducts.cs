namespace Blastrix;

/// <summary>The products that remove the interstitials. They all do the same, but cost less at higher levels.</summary>
public class RemoveAdsProducts : DataAsset
{
    /// <summary>One for each element of <see cref="BrixStaticContent.RemoveAdsOfferLevels"/>.</summary>
    [Authored] ItemKeyProvider[] _products = [];

    public IReadOnlyList<ItemKeyProvider> Products => _products;

    /// <summary>The player's level as displayed. The products are named after it.</summary>
    public static int ShownLevel => GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel + 1;

    public static int CurrentIndex => Array.FindLastIndex(BrixStaticContent.RemoveAdsOfferLevels, level => level <= ShownLevel);

    /// <summary>The product for the player's level.</summary>
    public ItemKeyProvider Current => _products[CurrentIndex];
}

/// <summary>Makes its actor, a pack card or an offer, sell the product for the player's level.</summary>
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
