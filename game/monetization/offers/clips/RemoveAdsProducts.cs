namespace Blastrix;

/// <summary>The products that remove interstitials. They all grant the same item, but cost less at higher player levels.</summary>
public class RemoveAdsProducts : DataAsset
{
    /// <summary>One for each of <see cref="BrixStaticContent.RemoveAdsOfferLevels"/>.</summary>
    [Authored] ItemKeyProvider[] _products = [];

    public IReadOnlyList<ItemKeyProvider> Products => _products;

    /// <summary>The level as displayed to the player. The levels of the offers are displayed levels, too.</summary>
    public static int ShownLevel => GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel + 1;

    public static int CurrentIndex => Array.FindLastIndex(BrixStaticContent.RemoveAdsOfferLevels, level => level <= ShownLevel);

    /// <summary>The product for the player's level.</summary>
    public ItemKeyProvider Current => _products[CurrentIndex];
}

/// <summary>Sets the actor's item to the remove-ads product for the player's level. The actor can be a pack card or an offer.</summary>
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
