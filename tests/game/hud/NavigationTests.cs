using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Arrows and their targets in a real run, with a fixed unit.</summary>
public class NavigationTests : GameStart
{
    static readonly Vector3 Unit = new(0, -44, 0); // out of reach of what the map itself points at

    static DS_PlayerNavigationAssistGlobal Registry => DS_PlayerNavigationAssistGlobal.GlobalSingle;

    /// <summary>The directions of the arrows around the unit, in degrees.</summary>
    static int[] Arrows => [.. Objects.FindAll<SpriteRenderer>().Where(arrow => arrow.name.StartsWith("UnitArrow"))
        .Select(arrow => float.RadiansToDegrees(MathF.Atan2(arrow.transform.Right.Y, arrow.transform.Right.X)).RoundToInt()).Order()];

    static Transform ScreenArrows => Objects.FindAll<ACM_ScreenIndicatorArrowsController>().Single().transform;

    void StartRun(string source = "\"EmptyState\"")
    {
        Start(null, ContentFile.FromText("Source.json", $$"""{ "blueprint": { "position": [9, -44], "components": [{{source}}] } }"""));
        Play("state Release\nput 0 -44");
        BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<BasePhysicsDataSet>().IsStatic = true;
        BRIXPlayerHelper_Blastrix.MovementTransform.Position = Unit;
        game.Seconds(3);
    }

    static SceneObject Mark(float x, float y)
    {
        var mark = new SceneObject("Mark");
        mark.transform.Position = Unit + new Vector3(x, y, 0);
        return mark;
    }

    static PlayerNavigationAssistRequest Ask(float x, float y, NavigationAssistType kind = NavigationAssistType.IndicatorArrowOnPlayer)
    {
        var request = new PlayerNavigationAssistRequest(Mark(x, y).transform, kind);
        Registry.AddNavigationAssist(request);
        return request;
    }

    void AssertArrows(params int[] degrees)
    {
        game.Frames(2);
        Assert.Equal(degrees, Arrows);
    }

    [Fact]
    public void The_three_nearest_targets_get_an_arrow_around_the_unit()
    {
        StartRun();
        Ask(-1, -1); // too close
        Ask(9, 9);
        var (right, up) = (Ask(4, 0), Ask(0, 6));
        Ask(0, -8);
        AssertArrows(-90, 0, 90);

        Registry.RemoveNavigationAssist(right);
        Objects.Destroy(up.Target!.sceneObject);
        AssertArrows(-90, 45);

        var (first, second) = (Mark(0, 0).transform, Mark(0, 0).transform);
        Registry.AddNavigationDisableRequester(first);
        Registry.AddNavigationDisableRequester(second);
        Registry.RemoveNavigationDisableRequester(first);
        AssertArrows();
        Registry.RemoveNavigationDisableRequester(second);
        AssertArrows(-90, 45);

        Play("push GoHome\nstate Base");
        AssertArrows();
    }

    [Fact]
    public void Arrows_at_the_edge_point_at_what_is_out_of_view()
    {
        StartRun();
        var request = Ask(-40, 0, NavigationAssistType.HorizontalIndicatorArrowOnScreen);
        game.Frames(2);
        var arrow = ScreenArrows.GetChild(ScreenArrows.ChildCount - 1);
        Assert.Equal(330, arrow.Position.X, 1f);
        Assert.Equal(-1, arrow.Up.X, 0.01f);
        request.Target!.Position = Unit + new Vector3(3, 0, 0);
        game.Frames(2);
        Assert.False(arrow.sceneObject.ActiveSelf);

        var (sideways, right) = (Mark(5, -30), ScreenArrows.Find("Right")!.sceneObject);
        EventRegistry<SceneObject>.Raise("NavigateSideways", sideways);
        EventRegistry<SceneObject>.Raise("StopNavigatingSideways", Mark(0, 0));
        game.Frames(2);
        Assert.True(right.ActiveSelf);
        sideways.transform.Position = Unit + new Vector3(1.5f, -30, 0);
        game.Frames(2);
        Assert.False(right.ActiveSelf);
    }

    [Theory]
    [InlineData("""{ "type": "NavigationAssistBehaviour", "registerDelay": 0.2 }""")]
    [InlineData("""{ "type": "CircleCollider", "radius": 12, "isTrigger": true }, "TriggerArea_NavigationAssist" """)]
    [InlineData("""
        { "type": "ActorDetectingArea", "detectedActorGroupKey": "Player", "useCustomDetectionArea": true, "customDetectionArea": [-12, -5, 24, 10] },
        { "type": "NavigationAssistActorDetectingArea", "actorDetectingArea": "." }
        """)]
    public void A_source_asks_once_and_withdraws_when_it_is_disabled(string components)
    {
        StartRun(components);
        var source = Objects.Clone(Assets.Find<SceneObject>("Source")!);
        for (var use = 0; use < 2; use++)
        {
            source.SetActive(true);
            game.Seconds(0.5f);
            Assert.Same(source.transform, Assert.Single(Registry.NavigationAssists).Target);
            source.SetActive(false);
            Assert.Empty(Registry.NavigationAssists);
            game.Frames(5);
        }
    }

    [Fact]
    public void An_arrow_leads_to_a_machine()
    {
        Start();
        Play("state Release\nnolevels\nnofinds\nput 6 -99 1\nwait 1");
        Assert.Contains(Registry.NavigationAssists, request => request.Target!.Position.Y < -110);
    }
}
