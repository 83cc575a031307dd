/*
 * Plays the real player's unit on a flat floor through simulated touch and keyboard input. One
 * test steers, drops the default bomb and then each special bomb, and compares positions and item
 * counts along the way. The other damages the unit and watches its health and the red-hot path to
 * the screen: a render feature that must switch on and off again. Both wait for the
 * GameModeStarted event before they look up the unit, which the replaced first map places in the
 * scene.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The player's unit from the real game, on a test floor.</summary>
public class PlayerUnitTests : GameStart
{
    /// <summary>
    /// Replaces the first map. The floor is 2 high and centred at -1, so its surface lies at height
    /// 0, just below the unit's start at 0.5.
    /// </summary>
    static readonly ContentFile[] level =
    [
        ContentFile.FromText("maps/FirstMap.json", """
            { "scene": [
                { "name": "Level", "components": [{ "type": "AmbrelGameModeBehaviourController", "initializeASAP": true }] }, { "blueprint": "LevelCycle" }, { "blueprint": "LevelCameras" },
                { "name": "Floor", "layer": "ForeGround", "position": [0, -1], "components": [{ "type": "BoxCollider", "size": [40, 2] }] },
                { "blueprint": "RunHud" },
                { "blueprint": "Blastrix", "position": [0, 0.5] } ] }
            """),
    ];

    /// <summary>Moves the finger on the play area, which has a height of 2688.</summary>
    void Touch(float x, float y, bool isDown = true)
    {
        // The position is set before the button, so a press starts at the new place. A second call
        // with the button still down is a drag, which is what steers the unit.
        Devices.Move(new(x, y));
        Devices.Set(MouseButton.Left, isDown);
        game.Frames();
    }

    void TapSpace()
    {
        Devices.Set(Key.Space, true);
        game.Frames(2);
        // No frame runs after the release, so the game notices it in the next frame that the
        // caller runs.
        Devices.Set(Key.Space, false);
    }

    [Fact]
    public void The_unit_follows_the_input_of_the_player()
    {
        Start(more: level);
        StockUp();
        Until("GameModeStarted");
        game.Frames(5);
        var blast = Item("DefaultBomb");
        var body = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        var unit = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased, 5)); // the very first run starts by itself
        game.Seconds(1);
        Assert.Equal("DefaultBomb TripleExplosion DynamiteLauncher C4Planter",
            string.Join(' ', unit.SelectedBombKeys.Select(bomb => bomb.name)));
        Assert.Equal((blast, GameContent.DefaultBombsPerRun, 4f), (unit.SelectedBombKey, DefaultPlayerInventory.GetItemCount(blast),
            body.GetDataSet<IBlastrixAttributeProvider>().MoveSpeedAttribute!.Current));

        var bombs = new List<IActor>();
        unit.onBlastrixSpawnedUsableItem += bombs.Add;
        Touch(600, 1000);
        Touch(1100, 1000);
        game.Seconds(1);
        var x = body.transform.Position.X;
        Assert.InRange(x, 1, 5);
        // Steering alone must not drop anything. The list is filled by the event above and stays
        // subscribed, so later checks can use its last entry.
        Assert.Empty(bombs);
        TapSpace();
        // The bomb appears ahead of the unit in the direction of steering, between 0.2 and 1 away.
        Assert.InRange(Assert.Single(bombs).transform.Position.X - x, 0.2f, 1);
        Touch(1100, 1000, isDown: false);
        Assert.Single(bombs);
        // The share of one bomb is an integer division: with 20 bombs per run it would be 5,
        // leaving 95.
        Assert.Equal(100 - 100 / GameContent.DefaultBombsPerRun,
            DefaultPlayerInventory.GetItemCount(DS_BlastrixCurrencyProvider.DefaultBombKey));

        // The explosion moves it on, and the next bomb does not have to wait for the smoke.
        game.Seconds(0.5f);
        Assert.InRange(body.transform.Position.X, x + 1, x + 5);
        TapSpace();
        Assert.Equal(2, bombs.Count);
        game.Seconds(3);
        Assert.All(bombs, bomb => Assert.False(bomb.IsRunning));

        // ToArray takes a copy first, because the loop selects and uses up bombs while it runs.
        foreach (var special in unit.SelectedBombKeys.Skip(1).ToArray())
        {
            var count = DefaultPlayerInventory.GetItemCount(special);
            Assert.True(unit.TrySetSelectedBombKey(special));
            Touch(600, 1000);
            Touch(1100, 1000);
            game.Seconds(0.5f);
            TapSpace();
            Touch(1100, 1000, isDown: false);
            game.Seconds(5);
            Assert.Equal((count - 1, special), (DefaultPlayerInventory.GetItemCount(special), bombs[^1].GetDataSet<DS_Bomb>().ItemKey));
        }
        Assert.Empty(errors);
    }

    [Fact]
    public void Damage_to_the_unit_reduces_its_health_and_tints_the_view()
    {
        Start(more: level);
        Until("GameModeStarted");
        game.Seconds(1);
        var body = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        var health = body.GetDataSet<IBlastrixAttributeProvider>().HealthAttribute!;
        var tint = Assets.Find<MaterialRenderFeature>("HitTint")!;
        var full = health.Current;
        body.Damage(null, body, Assets.Find<SceneObject>("Damage")!, 1);
        // The tint is checked without running a frame, so the damage has to switch it on directly.
        // It must be off again within the following second.
        Assert.Equal((full - 1, true), (health.Current, tint.IsActive));
        game.Seconds(1);
        Assert.False(tint.IsActive);
        Assert.Empty(errors);
    }
}
