using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The real screens with the real cycle of base and run and the real unit, but without ground.</summary>
public class HomeAndBackTests : GameTest
{
    readonly string saves = Directory.CreateTempSubdirectory("home").FullName;

    public HomeAndBackTests()
    {
        Folders.Persistent = saves;
        EventJournal.Install();
        GameContent.Load(ContentFile.FromText("maps/FirstMap.json", """
            { "scene": [
                { "name": "Level", "components": [{ "type": "AmbrelGameModeBehaviourController", "initializeASAP": true }] },
                { "name": "Cycle", "blueprint": "LevelCycle" }, { "name": "Cameras", "blueprint": "LevelCameras" },
                { "name": "Hud", "blueprint": "RunHud" }, { "name": "Unit", "blueprint": "Blastrix", "position": [3, 7] } ] }
            """));
        _ = Scenes.Load("Preload");
    }

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(saves, recursive: true);
    }

    void Until(BlastrixGameState state, float atMost = 10) =>
        Assert.True(game.Until(() => BrixGameStateProvider.GameState == state, atMost),
            $"{state} never comes, it is {BrixGameStateProvider.GameState}. {string.Join('\n', errors)}");

    static bool IsSeen(string name) => Objects.FindAll<RectTransform>().Any(rect => rect.name == name);

    static void Click(string name) => Objects.FindAll<Button>().Single(button => button.name == name).Click();

    [Fact]
    public void The_first_run_begins_by_itself_and_the_player_comes_home_and_goes_again()
    {
        Until(BlastrixGameState.Release);
        var body = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetComponent<Body>()!;
        game.Seconds(0.5f);
        Assert.True(IsSeen("GoHome") && !IsSeen("OutOfBombs") && !IsSeen("Dig"));
        Assert.Equal(BodyType.Dynamic, body.Type);

        body.Position = new(4, -30);
        Click("GoHome");
        Until(BlastrixGameState.PreBase);
        game.Seconds(1.1f);
        Assert.True(IsSeen("Black") && !IsSeen("GoHome"));
        Assert.Equal((BodyType.Static, new Vector2(0.6f, 0.33f)), (body.Type, body.Position));
        Until(BlastrixGameState.Base);
        game.Seconds(1);
        Assert.True(IsSeen("Dig") && !IsSeen("Black"));
        Assert.Equal((BodyType.Static, Vector3.One), (body.Type, body.transform.LocalScale));

        Click("Dig");
        Until(BlastrixGameState.Release);
        game.Seconds(0.5f);
        Assert.True(IsSeen("GoHome") && !IsSeen("Dig"));
        Assert.Empty(errors);
    }

    class Sleeper : IAsyncEventOpMember
    {
        public int OperationPriority => 2;
        public string DebugName => "Sleeper";
        public event Action<IAsyncEventOpMemberBase>? OnOperationFinished { add { } remove { } }
        public void OnOperationStarted(AsyncEventOperation op, IEventContext? context) { }
        public void OnOperationForcedToStop(AsyncEventOperation op, IEventContext? context) { }
    }

    [Fact]
    public void A_failing_step_does_not_leave_the_screen_dark()
    {
        ExpectError("Sleeper keeps the player");
        Until(BlastrixGameState.Release);
        game.Seconds(0.5f);
        AsyncEventOperationRegistry.TryRegister("PreBaseBlackScreen", new Sleeper());
        Click("GoHome");
        game.Seconds(15);
        Assert.Equal(BlastrixGameState.PreBase, BrixGameStateProvider.GameState);
        Until(BlastrixGameState.Base, 3);
        Assert.Contains("Sleeper", Assert.Single(errors));
    }

    [Fact]
    public void Other_features_can_use_the_dark_screen()
    {
        Until(BlastrixGameState.Release);
        game.Seconds(0.5f);
        var screen = GlobalServices.GetService<ITeleportPanel>();
        var darkened = 0;
        screen.ActivateTeleportPanel(() => darkened++);
        game.Seconds(0.9f);
        Assert.Equal(0, darkened);
        game.Seconds(0.2f);
        Assert.Equal((1, true, false), (darkened, IsSeen("Black"), IsSeen("GoHome")));
        screen.DeactivateTeleportPanel();
        game.Seconds(1);
        Assert.Equal((false, true), (IsSeen("Black"), IsSeen("GoHome"))); // the previous state is restored

        // On the way home, the screen is already black and stays so.
        Click("GoHome");
        game.Seconds(1.1f);
        screen.ActivateTeleportPanel(() => darkened++);
        screen.DeactivateTeleportPanel();
        Assert.Equal((2, true), (darkened, IsSeen("Black")));
        Until(BlastrixGameState.Base);
        Assert.Empty(errors);
    }
}
