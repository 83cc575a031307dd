using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>
/// Fires each bomb on the real map and ends it in all possible ways. New bombs are included as soon as they have an items file. To test a
/// single bomb, use --filter "DisplayName~Sawing".
/// </summary>
public class BombEndingTests : SavedDig
{
    const float LongestBomb = 45;

    static readonly ContentFile takeover = ContentFile.FromText("Takeover.json", """
        { "blueprint": { "components": ["StatelessActor", { "type": "MNF_BlastrixMovementModule", "ModulePriority": "GameMode" }] } }
        """);

    ItemKeyProvider bomb = null!;

    public static TheoryData<string> Bombs => [.. BombNames];

    static IEnumerable<string> BombNames =>
        Directory.GetFiles(Path.Combine(Folders.Content, "bombs"), "*Items.json", SearchOption.AllDirectories)
            .Select(file => Path.GetFileName(file)[..^"Items.json".Length]).Order();

    static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    static DS_Blastrix Slots => Unit.GetDataSet<DS_Blastrix>();
    static IBlastrixMovementController Movement => Unit.GetDataSet<IBlastrixMovementController>();

    [Theory, MemberData(nameof(Bombs))]
    public void However_a_bomb_ends_the_unit_is_whole_again(string name)
    {
        Start(null, takeover);
        Play("state Release\nnofinds\npower 40\npocket 0 -36\nwait 0.8");
        bomb = Item(name);
        Assert.Empty(BombPlayCommands.AllBombs.Select(item => item.name).Except(BombNames));

        foreach (var seconds in new[] { 0.05f, 1.5f })
        {
            Fire(seconds);
            Slots.SelectedBombKey = Assets.Find<ItemKeyProvider>(name == "TripleExplosion" ? "DefaultBomb" : "TripleExplosion");
            AssertUnitIsWhole($"another bomb was selected after {seconds} s");
        }

        Fire(0.7f);
        var module = Objects.Clone(Assets.Find<SceneObject>("Takeover")!).GetComponent<Actor>()!;
        module.InitializeIfNot();
        Assert.True(Movement.TryRequestTakeControl(module));
        game.Seconds(0.2f);
        Movement.RequestReleaseControl(module);
        AssertUnitIsWhole("its control was taken");

        Fire(1);
        GoHomeAndOutAgain();
        AssertUnitIsWhole("it went home");

        Play("pocket 0 -36\nwait 0.8");
        Fire(0.3f); // while the hook is flying
        Play("wreck");
        Assert.Null(Slots.ActiveUsableInstance); // a wreck must not keep firing or drilling
        GoHomeAndOutAgain("wait 0.1");
        AssertUnitIsWhole("the unit was destroyed");

        // The pooled bomb has been interrupted in all possible ways, and must still work completely.
        Play("pocket 10 -70\nwait 0.8");
        var before = Holes.Length;
        Fire(1.5f);
        AssertUnitIsWhole("the bomb ran out");
        Assert.True(Holes.Length > before, "The bomb left no hole.");

        Fire(1);
        var holes = Holes;
        Quit();
        StartAndLoadMap();
        Assert.Equal(holes, Holes);
    }

    /// <summary>Aims down to the right, fires with the gesture of this kind of bomb, and waits for the given time.</summary>
    void Fire(float seconds)
    {
        BombPlayCommands.Select(bomb);
        Assert.True(game.Until(() => Slots.RemainingCooldown <= 0), "The cooldown never ends.");
        var uses = 0;
        Slots.onBlastrixUsedUsableItem += Count;
        var aim = Screen.Center + new Vector2(200, -400);
        Play($"press {Screen.Center.X} {Screen.Center.Y}\nwait 2 frames\nmove {aim.X} {aim.Y}\nwait 0.3");   // a mere click draws no saber
        var firesWhileHeld = uses > 0;
        if (!firesWhileHeld) Play($"click right {aim.X} {aim.Y}\nrelease");
        Assert.True(game.Until(() => uses > 0, 1), "The unit does not fire.");
        Slots.onBlastrixUsedUsableItem -= Count;
        game.Seconds(seconds);

        void Count(BlastrixUseBombRequestArgs use) => uses++;
    }

    void AssertUnitIsWhole(string ending)
    {
        // Release a finger that is still pressed without firing.
        EventRegistry.Raise(Unit, "EndInput");
        Play("release");
        Assert.True(game.Until(() => Slots.ActiveUsableInstance is null, LongestBomb), $"The bomb slot stays taken after {ending}.");
        WaitForLastBomb(ending);

        var body = Movement.Rigidbody!;
        var cameras = GlobalDataSets.GetDataSet<EnCameraDataset>();
        var launchers = Unit.GetDataSet<DS_BlastrixUsablesController>().ControllerInstances.Values;
        (string Fault, Func<bool> IsMended)[] checks =
        [
            ("the body is not dynamic", () => body.Type == BodyType.Dynamic && body.Simulated),
            ("the body is constrained", () => !body.FreezePosition && !body.FreezeRotation),
            ("the body has another gravity or size",
                () => body.GravityScale == 1 && Vector3.Distance(body.transform.LocalScale, Vector3.One) < 0.01f),
            ("the body is nowhere", () => float.IsFinite(body.Position.X + body.Position.Y)),
            ("the unit is frozen", () => !Movement.IsMovementFrozen),
            ("the player does not steer", () => Movement.ActiveModule == Movement.DefaultModule),
            ("firing is blocked", () => Slots.ExplosionBlockers.Count == 0),
            ("the aim is locked", () => launchers.All(launcher => launcher.GetDataSet<DS_BlastrixUsableItemLauncher>().IsControlable)),
            ("another camera is shown", () => cameras.ActiveCameraKey is "NearCamera" or "FarCamera"),
            ("the camera follows something else", () => cameras.ActiveCamera!.Follow == cameras.DefaultFollowedTransform),
        ];
        // A timed camera may stay active slightly longer than its bomb.
        game.Until(() => checks.All(check => check.IsMended()), 3);
        foreach (var (fault, isMended) in checks) Assert.True(isMended(), $"After {ending}, {fault}.");
    }

    /// <summary>Triggers the bombs that are waiting, and waits for all others to end.</summary>
    void WaitForLastBomb(string ending)
    {
        for (var waited = 0f; BombPlayCommands.LiveBombs is [var first, ..] live; waited += 0.25f)
        {
            Assert.True(waited < LongestBomb, $"{first.name} never ends after {ending}.");
            foreach (var waiting in live) EventRegistry.Raise(waiting, "ExplodeBomb");
            game.Seconds(0.25f);
        }
    }
}
