namespace Norvane;

/// <summary>A prize on the reels: how it is shown, and what it gives.</summary>
public class DS_SpinItemDisplay : DataSet
{
    public List<Image> Images = [];
    public List<Label> GivenItemCountTexts = [];

    /// <summary>Created on the prize when it is collected.</summary>
    public SceneObject? CollectActor { get; set; }
    public ItemKeyProviderCountPack? GivenItemCountPack { get; set; }
    public IInventory? GivenInventory { get; set; }
    public ItemKeyProvider? ItemGiver { get; set; }
}

public class MNF_SpinItemDisplay : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_SpinItemDisplay> _spin = new();

    public override void OnInstallManifestData(IActor? actor) => _spin.InstallField(actor);
}

/// <summary>The settings of an item that can be a prize.</summary>
public class DS_SpinItem : DataSet
{
    /// <summary>Created when the prize is collected from the reels.</summary>
    public SceneObject? CollectActor;
}

/// <summary>An item that only exists as a prize.</summary>
public class SOContext_SpinItem : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<DS_SpinItem> _spinItems = new();
    [Authored] DSInstaller<DS_GivenItem> _givenItems = new();
    /// <summary>Its weight on machines without weights of their own.</summary>
    [Authored] DSInstaller<IntVar> _frequency = new();

    public override IDataSetInstaller[] GetInstallers() => [_spinItems, _givenItems, _frequency];
}

/// <summary>Creates prizes for the reels.</summary>
public static class NorvaneSpinUtility
{
    /// <summary>Returns the prize's display, initialized but not begun.</summary>
    public static IActor SpawnSpinDisplay(IActor userActor, SceneObject blueprint, Transform parent, IGOPool pool,
        ItemKeyProvider itemGiver, float valueMultiplier)
    {
        var given = itemGiver.GetDataSet<IGivenItem>();
        return SpawnSpinDisplay(userActor, blueprint, parent, pool, given.GetGivenItem(valueMultiplier), given.GivenInventory, itemGiver,
            itemGiver.GetDataSet<DS_SpinItem>().CollectActor);
    }

    public static IActor SpawnSpinDisplay(IActor userActor, SceneObject blueprint, Transform parent, IGOPool pool,
        ItemKeyProviderCountPack? givenItem, IInventory? givenInventory, ItemKeyProvider? itemGiver, SceneObject? collectActorBlueprint)
    {
        var instance = pool.Retrieve(blueprint)!;
        var place = instance.transform;
        place.SetParent(parent);
        (place.LocalPosition, place.LocalRotation, place.LocalScale) = (default, Quaternion.Identity, Vector3.One);
        var display = instance.GetComponent<IActor>()!;
        display.UserActor = userActor;
        display.InitializeIfNot();
        var data = display.GetDataSet<DS_SpinItemDisplay>();
        (data.GivenInventory, data.GivenItemCountPack, data.CollectActor, data.ItemGiver) =
            (givenInventory, givenItem, collectActorBlueprint, itemGiver);
        return display;
    }
}
