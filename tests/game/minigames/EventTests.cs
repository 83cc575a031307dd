using System.Numerics;
using Engine;
using Norvane;

namespace Blastrix.Tests;

/// <summary>The small events in the real game, played with keys by a player who is not very good.</summary>
public class EventTests : GameStart
{
    readonly Hands hands = new() { Uses = PlayerDevices.Keys };
    readonly Random habits = new(7);
    float nextBlast;

    static Vector3 Unit => BRIXPlayerHelper_Blastrix.MovementTransform.Position;
    static DS_EventMapGlobal Events => DS_EventMapGlobal.GlobalSingle;

    void StartAtBase()
    {
        Start();
        Play("state Release\nnofinds\nnolevels\npush GoHome\nstate Base\nwait 2");
    }

    void Enter(string item) => Play($"event {item}\nshow EventsPanel\ntimeout 30\npush Now/Free\npush Entrance/Start\nstate Release");

    /// <summary>Plays until the result, and returns whether the event was won.</summary>
    bool PlayEvent(Action player, int seconds = 120)
    {
        Assert.True(game.Until(() => { player(); return GameModeStatusProvider.IsGameModeEnded; }, seconds), "The event does not end.");
        hands.Steer(default);
        return GameModeStatusProvider.IsOutcomeWin;
    }

    /// <summary>Presses Space about every two thirds of a second.</summary>
    void Blast()
    {
        if (Clock.Now < nextBlast) return;
        nextBlast = Clock.Now + 0.5f + 0.35f * habits.NextSingle();
        Devices.Set(Key.Space, true);
        Devices.Set(Key.Space, false);
    }

    void Race()
    {
        var isInRock = Unit.Y > -60;
        var target = Unit.Y > -64.5f ? new Vector2(0, -63.4f) : new Vector2(6, -68.5f);
        hands.Steer(isInRock ? new(0.4f * MathF.Sin(3 * Clock.Now), -1) : Vector2.Normalize(target - Unit.XY()));
        if (isInRock) Blast();
    }

    /// <summary>Goes to the closest living rival, and fires in its direction when it is near.</summary>
    void Fight()
    {
        if (Closest(ActorUtility.GetOrCreateActorGroupList("Rivals").MainList.FindAll(IsAlive)) is not { } rival) return;
        hands.Steer(Vector2.Normalize(rival));
        if (rival.Length() < 4) Blast();
    }

    /// <summary>Digs to the closest gold bag that isn't above.</summary>
    void Raid()
    {
        var bags = GlobalDataSets.GetDataSet<DS_RaidEvent>().SpawnedGoldBags.FindAll(bag => bag.IsAlive() && bag.MovementTransform.Position.Y < Unit.Y + 1);
        hands.Steer(Closest(bags) is { } bag ? Vector2.Normalize(bag) : -Vector2.UnitY);
        Blast();
    }

    static bool IsAlive(IActor unit) => unit.GetDataSet<IBlastrixAttributeProvider>().HealthAttribute is { Current: > 0 };

    static Vector2? Closest(List<IActor> actors) =>
        actors.Count == 0 ? null : actors.ConvertAll(actor => (actor.MovementTransform.Position - Unit).XY()).MinBy(way => way.Length());

    [Theory]
    [InlineData("RaceEvent"), InlineData("GunFightEvent"), InlineData("RaidEvent")]
    public void An_average_player_wins_about_half(string item)
    {
        Action player = item switch { "GunFightEvent" => Fight, "RaidEvent" => Raid, _ => Race };
        StartAtBase();
        var won = 0;
        for (var i = 0; i < 10; i++)
        {
            Enter(item);
            if (PlayEvent(player)) won++;
            Play("push Next\nstate Base\nwait 2");
        }
        Assert.True(won is >= 2 and <= 8, $"{won} of 10");
    }

    [Fact]
    public void Only_the_right_number_of_bombs_ends_in_the_goal()
    {
        StartAtBase();
        foreach (var isRight in new[] { true, false, true, true, false, true, true, true, true })
        {
            Play("event GuessEvent\nshow EventsPanel\ntimeout 30\npush Now/Free\npush Entrance/Start\nwait 2");
            var correct = GlobalDataSets.GetDataSet<DS_GuessEventControl>().CorrectExplosionCount;
            Objects.FindAll<GuessEventButtonEventSender>().Find(button => button.BombCount == correct == isRight)!.GetComponent<Button>()!.Click();
            Assert.Equal(isRight, PlayEvent(() => { }));
            Play("push Next\nstate Base\nwait 2");
        }
    }
}
