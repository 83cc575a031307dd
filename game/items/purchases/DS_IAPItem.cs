namespace Blastrix;

/// <summary>Makes an item a product of the store.</summary>
public class DS_IAPItem : DataSet
{
    public enum IAPItemType { NonConsumable = 0, Consumable = 1, Subscription = 2 }

    /// <summary>The product's ID in the store, on all systems.</summary>
    public string ProductID_Android = "";
    public string ProductID_IOS = "";
    /// <summary>Informational only: the service takes the type from the product's list.</summary>
    public IAPItemType ItemType;

    public string ProductID => ProductID_Android;
}

/// <summary>The items that a purchase or an active subscription gives in addition to the product's own item.</summary>
public class DS_IAPGivenItems : DataSet
{
    public ItemKeyProviderCountPackArray ConsumableItems = [];
    public ItemKeyProviderCountPackArray NonConsumableItems = [];
}

/// <summary>The item of a product. The inventory counts the purchases.</summary>
public class SOContext_IAPItem : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<DS_IAPItem> _iapItem = new();
    [Authored] DSInstaller<DS_IAPGivenItems> _givenItems = new();

    public DSInstaller<DS_IAPItem> IAPItemInstaller => _iapItem;
    public DSInstaller<DS_IAPGivenItems> GivenItemsInstaller { get => _givenItems; set => _givenItems = value; }

    public override IDataSetInstaller[] GetInstallers() => [_iapItem, _givenItems];
}

public class SOContext_IAPSubscriptionItem : SOContext_IAPItem
{
    [Authored] DSInstaller<DS_IAPSubscriptionItem> _subscriptionItem = new();

    public override IDataSetInstaller[] GetInstallers() => [.. base.GetInstallers(), _subscriptionItem];
}

/// <summary>A product without given items: buying it grants only its own item.</summary>
[Toolkit]
public class SOContext_IAPItemLegacy : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<DS_IAPItem> _iapItem = new();
    [Authored] DSInstaller<SellAbleItemDataset> _consumableItem = new();
    [Authored] DSInstaller<SellAbleItemDataset> _nonConsumableItems = new();

    public override IDataSetInstaller[] GetInstallers() => [_iapItem, _consumableItem, _nonConsumableItems];
}
