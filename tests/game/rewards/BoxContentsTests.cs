using Engine;

namespace Blastrix.Tests;

public class BoxContentsTests : GameStart
{
    static ItemKeyProvider Item(string name) => Assets.Find<ItemKeyProvider>(name)!;
    static DS_ItemBox Box(string name) => Item(name).GetDataSet<DS_ItemBox>();
    static List<List<ItemKeyProviderCountPack>> Openings(string box) => [.. Enumerable.Range(0, 200).Select(_ => Box(box).GetGivenItemPack())];
    static bool IsCard(ItemKeyProviderCountPack pack) => pack.ItemKey is SOContext_BombUpgradeItem;

    [Fact]
    public void The_games_boxes_hold_only_what_the_player_can_use()
    {
        Start();
        Until("ApplicationPrepared");
        string[] boxes = ["WoodenBox", "SilverCardBox", "GoldenCardBox"];
        Assert.DoesNotContain(boxes.SelectMany(Openings).SelectMany(opening => opening), pack => IsCard(pack) || pack.ItemKey is SOContext_BombItem);

        Play("state Release\nbomb C4Planter\nbomb Sawing 4");
        foreach (var opening in boxes.SelectMany(Openings))
        {
            Assert.NotEmpty(opening);
            Assert.All(opening, pack => Assert.True(pack.Count > 0));
            Assert.All(opening.Where(IsCard), pack => Assert.Equal("C4PlanterCard", pack.ItemKey.name)); // the saw is at its last level
            Assert.True(opening.Count(IsCard) <= 1);
        }
        Assert.InRange(Openings("SilverCardBox").Count(opening => opening.Any(IsCard)), 195, 200);
        Assert.All(Openings("GoldenCardBox"), opening => Assert.InRange(opening[0].Count, 90, 150)); // 2.5 quarters of a haul of 190

        // Every card of the game has a giver.
        Assert.Equal(Assets.Find<ItemRepresentationList>("BombCards")!.KeyDictionary.Values.Select(card => card.name).Order(),
            Assets.Find<ItemRepresentationList>("CardGivers")!.KeyDictionary.Values
                .Select(giver => giver.GetDataSet<IGivenItem>().GetGivenItem(1).ItemKey.name).Order());
        Assert.Empty(errors);
    }
}
