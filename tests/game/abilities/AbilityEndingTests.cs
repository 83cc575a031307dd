using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The real game, with the unit in a cave.</summary>
public abstract class AbilityGame : SavedDig
{
    protected static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    protected static IAbilityUserService User => Unit.GetDataSet<IAbilityUserService>();
    protected static IBlastrixMovementController Movement => Unit.GetDataSet<IBlastrixMovementController>();
    protected static Body Body => Movement.Rigidbody!;
    protected static DS_Blastrix Bombs => Unit.GetDataSet<DS_Blastrix>();

    protected void StartWith(params string[] abilities)
    {
        Start();
        Play("state Release\nnolevels\nnofinds\npower 150");
        foreach (var ability in abilities) Unlock(ability);
        EnterCave();
    }

    protected void Unlock(string ability) =>
        Play($"unlock {ability}\npush AbilityUnlockedPanel/Great\nuntil gone AbilityUnlockedPanel/Great");

    // There are no one-time finds at this depth, so none can be placed in the cave.
    protected void EnterCave() => Play("put 0 -60 5\nwait 2");

    protected static IBlastrixAbility Ability(string name) =>
        User.TryGetAbility(Item(name), out var ability) ? ability : throw new($"{name} has no actor.");
}

/// <summary>Ends each ability in all possible ways, early and late during its use.</summary>
public class AbilityEndingTests : AbilityGame
{
    const float LongestAbility = 30;

    public static TheoryData<string> Abilities =>
        ["JumpAbility", "HookAbility", "WingsAbility", "CopiesAbility", "ShieldAbility", "SonarAbility", "MagnetAbility",
            "FuelBombAbility"];

    static EnCameraDataset Cameras => GlobalDataSets.GetDataSet<EnCameraDataset>();
    static float Radius => Unit.GetDataSet<IBlastrixColliderRadiusService>().GetCurrentRadius();
    static INumericAttribute Fuel => Unit.GetDataSet<IBlastrixAttributeProvider>().FuelAttribute!;

    [Theory, MemberData(nameof(Abilities))]
    public void However_an_ability_ends_the_unit_is_as_before(string name)
    {
        StartWith(name);
        var radius = Radius;
        (string Name, Action End)[] endings =
        [
            ("it ran out", () => { }),
            ("it was cancelled twice", () => { User.DeactivateAllAbilities(); User.DeactivateAllAbilities(); }),
            ("a bomb took control", LetBombTakeControl),
            ("the unit ran dry", RunDry),
            ("the unit went home", () => GoHomeAndOutAgain()),
        ];

        foreach (var (ending, end) in endings)
            foreach (var isReleased in new[] { false, true })
            {
                Use(name, isReleased);
                end();
                EventRegistry.Raise(Unit, "EndInput");
                Play("release");
                AssertAsBefore(name, radius, $"{ending}, {(isReleased ? "after" : "during")} the touch");
            }
    }

    /// <summary>Uses the ability and aims up to the right.</summary>
    void Use(string name, bool isReleased)
    {
        EnterCave();
        Ability(name).CooldownModification = -1000;
        Assert.True(User.TryUseAbility(Item(name), null), "It cannot be used again.");
        var aim = Screen.Center + new Vector2(200, 300);
        Play($"press {Screen.Center.X} {Screen.Center.Y}\nwait 2 frames\nmove {aim.X} {aim.Y}\nwait 0.3");
        if (isReleased) Play("release\nwait 0.5");
    }

    // A unit without fuel stays empty until it returns to the base.
    void RunDry()
    {
        Play("own JokerFuelCell 0\nown FuelCell 1\ncharge 0\nwait 1");
        Assert.Equal(0, Fuel.Current);
        GoHomeAndOutAgain("until GoHome\ntap H");
    }

    void LetBombTakeControl()
    {
        var bomb = Objects.Clone(Assets.Find<SceneObject>("ExplosiveDriller")!, Body.Position.XYZ(), Quaternion.Identity)
            .GetComponent<Actor>()!;
        bomb.UserActor = Unit;
        bomb.InitializeIfNot();
        Assert.True(Movement.TryRequestTakeControl(bomb));
        game.Seconds(0.3f);
        Movement.RequestReleaseControl(bomb);
        Objects.Destroy(bomb.sceneObject);
    }

    void AssertAsBefore(string name, float radius, string ending)
    {
        Assert.True(game.Until(() => !Ability(name).IsAbilityActive, LongestAbility), $"It stays active: {ending}.");
        (string Fault, Func<bool> IsMended)[] checks =
        [
            ("Time is not at its usual pace", () => Clock.Scale == 1 && Clock.FixedStep == BlastrixPhysicsTimeScale.DefaultFixedDeltaTime),
            ("The camera follows something else", () => Cameras.ActiveCamera!.Follow == Cameras.DefaultFollowedTransform),
            ("The camera is not a run's", () => Cameras.ActiveCameraKey is "NearCamera" or "FarCamera"),
            ("The collider has another size", () => MathF.Abs(Radius - radius) < 0.001f),
            ("Bombs are blocked", () => Bombs.ExplosionBlockers.Count == 0 && Bombs.ActiveUsableInstance is null),
            ("The body is held", () => Body is { FreezePosition: false, FreezeRotation: false, Type: BodyType.Dynamic }),
            ("The unit does not crawl", () => Movement.ActiveModule == Movement.DefaultModule),
            ("Copies are left", () => Objects.FindFirst<CopyBlastrix>() is null),
        ];
        foreach (var (fault, isMended) in checks) Assert.True(game.Until(isMended, 4), $"{fault}: {ending}.");
    }
}
