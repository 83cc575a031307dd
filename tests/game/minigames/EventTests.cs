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

    void RacePlayer()
    {
        var isInRock = Unit.Y > -60;
        var target = Unit.Y > -64.5f ? new Vector2(0, -63.4f) : new Vector2(6, -68.5f);
        hands.Steer(isInRock ? -Vector2.UnitY : Vector2.Normalize(target - Unit.XY()));
        if (isInRock) Blast();
    }

    [Fact]
    public void An_average_player_wins_about_half_of_the_races()
    {
        StartAtBase();
        var won = 0;
        for (var i = 0; i < 10; i++)
        {
            Enter("RaceEvent");
            if (PlayEvent(RacePlayer)) won++;
            Play("push Next\nstate Base\nwait 2");
        }
        Assert.True(won is >= 2 and <= 8, $"{won} of 10");
    }
}
