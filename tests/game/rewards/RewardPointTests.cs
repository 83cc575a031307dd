using Engine;

namespace Blastrix.Tests;

public sealed class RewardPointTests : MenuGame
{
    static IRewardIndexCollectProvider Track => GlobalDataSets.GetDataSet<DS_MapDiscoveryRewardsPersistent>().GetOrCreateMapSave("quarry");
    static int Gears => Owned.GetItemCount(Item("UpgradeGear"));

    static IndexedRewardPoint Point(int index, bool isReached)
    {
        var point = Objects.Clone(Assets.Find<SceneObject>("RewardPoint")!, OnReleasePage("Cards").transform)
            .GetComponent<IndexedRewardPoint>()!;
        point.Configure(index, Track, isReached, [new(Item("UpgradeGear"), 3)]);
        return point;
    }

    static Button Look(IndexedRewardPoint point) => point.sceneObject.GetComponentInChildren<Button>()!;
    static bool IsOpen(IndexedRewardPoint point) => point.GetComponent<RewardBoxDetailsContainer>()!.IsVisible;

    [Fact]
    public void One_box_is_open_at_a_time_and_a_point_pays_once_even_across_a_crash()
    {
        StartAtBase();
        IndexedRewardPoint[] points = [Point(0, true), Point(1, true), Point(2, false), Point(3, false)];
        Look(points[2]).Click();
        Look(points[3]).Click();
        Assert.Equal([false, false, false, true], points.Select(IsOpen));

        var collect = Look(points[1]);
        collect.Click();
        collect.Click();
        Assert.Equal(["Ready", "Taken", "Shut", "Shut"], points.Select(point => Look(point).name));
        Assert.DoesNotContain(points, IsOpen);

        game.Frames(2);
        Kill();
        Start();
        Play("until Dig");
        Assert.Equal(3, Gears);
        Assert.Equal("Taken", Look(Point(1, true)).name);
        Assert.Equal("Shut", Look(Point(1, false)).name);
    }
}
