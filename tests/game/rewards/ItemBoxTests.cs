using Engine;

namespace Blastrix.Tests;

public class ItemBoxTests : GameStart
{
    static readonly ContentFile Boxes = ContentFile.FromText("TestBoxes.json", """
        { "list": "EmptyBoxItem", "assets": [
            { "name": "TimedTestBox", "lists": ["ItemBoxes"], "keywords": [{ "Key": "ItemType", "StringValue": "TimedTestBox" }],
              "IconGetter": { "IconGetter": { "type": "IconGetter_DirectSprite", "sprite": "IconItemBox" } },
              "givenItems": { "LockType": "Timed", "TimedLockDurationInHours": 1, "IsLimitedStackCount": true, "UnlimitedStackIAPKey": "RemoveAds" } },
            { "name": "LockedTestBox", "extends": "TimedTestBox", "keywords": [{ "Key": "ItemType", "StringValue": "LockedTestBox" }],
              "givenItems": { "LockType": "KeyItem", "KeyItemLock": "UpgradeGear" } } ] }
        """);

    static IInventory Inventory => DefaultPlayerInventory.Data;
    static DS_ItemBoxGlobalPersistent Saved => DS_ItemBoxGlobalPersistent.GlobalSingle;
    static ItemKeyProvider Timed => Item("TimedTestBox");
    static string? Ready => Inventory.GetOwnedItemBoxes().CheckFirstReadyToOpenItemBox(Inventory)?.name;

    [Fact]
    public void Boxes_wait_for_their_key_or_their_saved_time()
    {
        Start(more: Boxes);
        Until("ApplicationPrepared");
        Play("give LockedTestBox\ngive TimedTestBox");
        Assert.Equal("TimedTestBox", Ready); // it has no time yet
        Saved.AddItemBoxOpenTime(Timed, Clock.LocalTime.AddHours(1));
        Saved.AddItemBoxToDiscard(Timed, 2);
        DefaultPlayerInventory.SaveData();
        game.Frames();
        Kill();

        Start(more: Boxes);
        Until("ApplicationPrepared");
        Assert.Null(Ready);
        Assert.Equal(2, Saved.GetItemBoxDiscardCount(Timed));
        Play("give UpgradeGear");
        Assert.Equal("LockedTestBox", Ready);
        Assert.Equal("UpgradeGear", Assert.Single(Inventory.GetOwnedItemBoxUnlockKeys()).name);
        Play("own UpgradeGear 0\nlater 2 hours");
        Assert.Equal("TimedTestBox", Ready);

        Assert.False(Timed.GetDataSet<DS_ItemBox>().IsUnlimitedStack(Inventory));
        Play("give RemoveAds");
        Assert.True(Timed.GetDataSet<DS_ItemBox>().IsUnlimitedStack(Inventory));

        var boxes = DS_ItemBoxGlobal.GlobalSingle;
        boxes.UpdateCurrencyCountWindow(AnimationCurve.Constant(0, 1, 10), 3);
        Assert.Equal(new Vector2Int(8, 12), boxes.CurrencyCountWindow); // halves are rounded to the even number
    }

    public class EmptyBoxItem : SOContext_ItemBox<EmptyBox>;

    public class EmptyBox : DS_ItemBox
    {
        public override List<ItemKeyProviderCountPack> GetGivenItemPack() => [];
        public override bool CanGiveAnyItem() => false;
    }
}
