using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Rewards that fly to the counters of the real run screen.</summary>
public class RewardFlightTests : GameStart
{
    public class Giver : Component
    {
        public AsyncEventField<ItemObtainShowRequest> Show = new(), Presenter = new();
    }

    readonly Giver giver;
    readonly Button button;

    public RewardFlightTests()
    {
        Start(null, ContentFile.FromText("RewardGiver.json", """
            { "blueprint": { "rect": [0, -600, 200, 200], "components": ["Button", { "type": "Giver",
                "Show": { "key": "ShowObtainedItems", "address": "Global" }, "Presenter": { "key": "ShowObtainedItems", "address": "Global" } }] } }
            """));
        Until("GameModeStarted");
        Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased, 5));
        game.Seconds(1.5f);
        giver = Objects.Clone(Assets.Find<SceneObject>("RewardGiver")!, GlobalDataSets.GetDataSet<DS_Canvas>().CanvasRect)
            .GetComponent<Giver>()!;
        button = giver.GetComponent<Button>()!;
    }

    static ItemKeyProvider Coin => DS_BlastrixCurrencyProvider.CoinKey;
    static ICurveMotionItemSpawner Spawner => GlobalServices.GetService<ICurveMotionItemSpawner>();
    static IBasicItemDisplay Counter => GlobalDataSets.GetDataSet<DS_ItemFlyTransforms>().GetFlyActorForItemKey(Coin)!;
    static int Shown => int.Parse(((Component)Counter).GetComponentInChildren<Label>()!.Text);
    static List<UICurvedSplineGenerator> Paths => Objects.FindAll<UICurvedSplineGenerator>().FindAll(path => path.sceneObject.IsActive);
    static int Icons => Objects.FindAll<Mono_ItemIcon>().Count(icon => icon.sceneObject.IsActive && icon.name.StartsWith("FlyingIcon"));

    Routine Fly(int icons, CurveMotionMovementArgs movement = default, int packs = 1) => Spawner.SpawnItem(new()
    {
        MovementArgs = movement with { SpawnTransform = button.transform },
        ItemFlowArgs = new()
        {
            GivenItems = [.. Enumerable.Repeat(new ItemKeyProviderCountPack(Coin, 20), packs)], SpawnCountRange = new(icons, icons)
        },
    });

    [Fact]
    public void The_counter_keeps_the_old_amount_and_counts_up_while_the_icons_land()
    {
        Coin.AddToDefaultInventory(120);
        var landed = new List<float>();
        Spawner.OnItemReached += icon => landed.Add(Vector3.Distance(icon.FollowedSpline.PointAt(1), Counter.MovementTarget.Position));
        var flight = Fly(20, new() { InitialDelay = 0.1f });

        var shown = new List<int> { Shown };
        while (!flight.IsEnded)
        {
            game.Frames();
            shown.Add(Shown);
            if (landed.Count == 0) Assert.InRange(Shown, 100, 119);
        }
        game.Seconds(0.5f);
        Assert.Equal(shown.Order(), shown);
        Assert.Contains(110, shown);
        Assert.Equal(120, Shown);
        Assert.Equal(20, landed.Count(distance => distance < 1));
    }

    [Theory]
    [InlineData(0, 1, 1)]
    [InlineData(5, 1, 5)]
    [InlineData(20, 2, 7)]
    public void Packs_fly_in_turn_on_at_most_seven_paths_and_leave_nothing_behind(int icons, int packs, int paths)
    {
        var (reached, ends) = (0, new List<int>());
        var flight = Fly(icons, new() { OnReached = _ => reached++, OnEnded = () => ends.Add(reached) }, packs);
        Assert.True(game.Until(() => Paths.Count == paths, 1));
        Assert.True(game.Until(() => flight.IsEnded, 10));
        Assert.Equal(Enumerable.Range(1, packs).Select(pack => pack * icons), ends);
        Assert.Empty(Paths);
        Assert.Equal(0, Icons);
    }

    [Theory]
    [InlineData(CurveMotionSplineLeanType.LeanToRight, -600, 1)]
    [InlineData(CurveMotionSplineLeanType.LeanToLeft, -600, -1)]
    [InlineData(CurveMotionSplineLeanType.Auto, -600, 1)]
    [InlineData(CurveMotionSplineLeanType.Auto, 600, -1)]
    public void An_upward_flight_bulges_to_its_side(CurveMotionSplineLeanType lean, float x, int side)
    {
        button.transform.LocalPosition = new(x, 0, 0);
        var target = Objects.Clone(button, button.transform.Parent).transform;
        target.LocalPosition = new(x, 1000, 0);
        Fly(1, new() { LeanType = lean, OptionalReachedTransform = target });
        game.Frames(2);
        var bow = Assert.Single(Paths).SecondControlPoint!.Position - button.transform.Position;
        Assert.Equal(200 * side, bow.X, 0.1f);
        Assert.Equal(200, bow.Y, 0.1f);
    }

    [Theory]
    [InlineData("starts at its target")]
    [InlineData("service stops")]
    [InlineData("canvas goes")]
    public void A_flight_always_ends(string trouble)
    {
        var flight = Fly(30, new() { OptionalReachedTransform = trouble == "starts at its target" ? button.transform : null });
        game.Frames(10);
        if (trouble == "service stops") ((INorvaneService)Spawner).RemoveService();
        if (trouble == "canvas goes") Objects.DestroyNow(Objects.FindByTag(CurveMotionItemFlowSpawner.FlyingItemsSpawnPointTag));
        Assert.True(game.Until(() => flight.IsEnded, 2));
        Assert.Empty(Paths);
        Assert.Equal(0, Icons);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_single_object_flies_to_the_counter(bool isDestroyed)
    {
        var flight = GlobalServices.GetService<ICurveMotionItemMover>().MoveItem(
            new() { Instance = button.sceneObject, ItemKey = Coin, DestroyOrReturnPoolOnMovementComplete = isDestroyed },
            new() { SpawnTransform = button.transform, ScaleType = CurveMotionScaleType.None }, default);
        Assert.True(game.Until(() => flight.IsEnded, 3));
        game.Frames();
        Assert.Equal(isDestroyed, !button.IsAlive());
        if (!isDestroyed) Assert.InRange(Vector3.Distance(button.transform.Position, Counter.MovementTarget.Position), 0, 60);
        Assert.Empty(Paths);
    }

    [Theory]
    [InlineData(true, 1, 0)]
    [InlineData(false, 1, 1)] // there is no button to start from
    [InlineData(true, 2, 2)]  // several items are shown in a panel
    public void Coins_from_a_button_fly_and_the_rest_is_left_to_later_presenters(bool hasButton, int packs, int left)
    {
        var seen = -1;
        giver.Presenter.TryRegisterEvent(null, (_, request) => seen = request.ItemKeyProviderCountPackArray.Count,
            ObtainedRequestPriorities.ItemFlow - 1, "Test");
        ItemKeyProviderCountPackArray reward = [.. Enumerable.Repeat(new ItemKeyProviderCountPack(Coin, 100), packs)];
        giver.Show.Enqueue(new(reward, null, hasButton ? button : null, "REWARD"));
        game.Seconds(1);
        Assert.Equal(left == 0, Icons >= 30);
        game.Seconds(2.5f);
        Assert.Equal(left, seen);
        Assert.Equal(packs, reward.Count);
    }

    [Fact]
    public void Rewards_wait_their_turn_and_are_saved_before_they_are_shown()
    {
        var told = new List<string>();
        giver.Presenter.TryRegisterEvent(null, (_, request) => told.Add(request.RequestHeader),
            ObtainedRequestPriorities.Tutorials, "Test");
        foreach (var header in new[] { "A", "B", "C" })
        {
            Coin.AddToDefaultInventory(10);
            giver.Show.Enqueue(new(new ItemKeyProviderCountPackArray { new(Coin, 10) }, header), () => told.Add("shown"));
        }
        Assert.Equal(["A"], told);
        giver.Presenter.StopSequencedOperationIteration(null);
        Assert.Equal(["A", "shown", "B"], told);

        game.Frames();
        Kill();
        Start();
        Until("ApplicationPrepared");
        Assert.Equal(30, Coin.GetCountInDefaultInventory());
    }

    [Fact]
    public void An_actor_can_have_flights_of_its_own()
    {
        var actor = new SceneObject("Own flights").AddComponent<StatelessActor>();
        actor.sceneObject.SetActive(false);
        foreach (var service in new Component[] { actor.sceneObject.AddComponent<ACS_CurveMotionItemSpawner>(),
            actor.sceneObject.AddComponent<ACS_CurveMotionItemMover>() })
            FieldTable.Find(service.GetType(), "curveMotionSetup")!.Set(service, Assets.Find<CurveMotionSetup>("FlightSetup")!);
        actor.sceneObject.SetActive(true);
        actor.InitializeIfNot();
        DataSetRegistry<DS_Canvas>.ShareData(actor, GlobalDataSets.GetDataSet<DS_Canvas>());
        actor.BeginIfNot();
        var landed = 0;
        var own = actor.GetService<ICurveMotionItemSpawner>();
        own.OnItemReached += _ => landed++;
        var flight = own.SpawnItem(new()
        {
            MovementArgs = new() { SpawnTransform = button.transform },
            ItemFlowArgs = new() { GivenItems = [new(Coin, 20)], SpawnCountRange = new(3, 3) },
        });
        Assert.True(game.Until(() => flight.IsEnded, 5));
        Assert.Equal((3, 0), (landed, Icons));

        flight = actor.GetService<ICurveMotionItemMover>().MoveItem(
            new() { Instance = button.sceneObject, ItemKey = Coin, DestroyOrReturnPoolOnMovementComplete = true },
            new() { SpawnTransform = button.transform }, default);
        Assert.True(game.Until(() => flight.IsEnded, 5));
        game.Frames();
        Assert.False(button.IsAlive());
    }
}
