using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The player's unit as it is authored, in the real game, on a floor of its own.</summary>
public class PlayerUnitTests : GameStart
{
    static readonly ContentFile[] level =
    [
        ContentFile.FromText("maps/FirstMap.json", """
            { "scene": [
                { "name": "Level", "components": [{ "type": "AmbrelGameModeBehaviourController", "initializeASAP": true }] }, { "blueprint": "LevelCycle" }, { "blueprint": "LevelCameras" },
                { "name": "Floor", "layer": "ForeGround", "position": [0, -1], "components": [{ "type": "BoxCollider", "size": [40, 2] }] },
                { "blueprint": "RunHud" },
                { "blueprint": "Blastrix", "position": [0, 0.5] } ] }
            """),
        // A bomb that does nothing for half a second.
        ContentFile.FromText("test/Dud.json", """
            { "blueprint": {
                "components": [
                  { "type": "CoreActor", "running": "Work", "stopOnFinish": false, "stopActions": "ReturnPool", "poolMember": "." }, "GOPoolMember", "CoreManifest",
                  { "type": "BrixItemKeyManifest", "value": "BlastBomb" }, "MNF_Bomb", { "type": "StopBlastrixUsableItem", "monoStateComponent": "Work" } ],
                "children": [{ "name": "Work", "components": ["EmptyState"] }] } }
            """),
    ];

    /// <summary>Moves the finger on the play area, which is 2688 high.</summary>
    void Touch(float x, float y, bool isDown = true)
    {
        Devices.Move(new(x, y));
        Devices.Set(MouseButton.Left, isDown);
        game.Frames();
    }

    [Fact]
    public void It_crawls_and_drops_its_bombs_as_the_player_wants()
    {
        Start(more: level);
        Until("GameModeStarted");
        game.Frames(5);
        var blast = Assets.Find<ItemKeyProvider>("BlastBomb")!;
        blast.GetDataSet<DS_BlastrixUsableItem>().UsedObject = Assets.Find<SceneObject>("Dud");
        var body = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        var unit = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased, 5)); // the very first run begins by itself
        game.Seconds(1);
        Assert.Equal("BlastBomb StickyBomb ChainBomb RadialBomb", string.Join(' ', unit.SelectedBombKeys.Select(bomb => bomb.name)));
        Assert.Equal((blast, 30, 4f), (unit.SelectedBombKey, DefaultPlayerInventory.GetItemCount(blast), body.GetDataSet<IBlastrixAttributeProvider>().MoveSpeedAttribute!.Current));

        Touch(600, 1000);
        Touch(1100, 1000);
        game.Seconds(1);
        Assert.InRange(body.transform.Position.X, 1, 5);
        Assert.Null(unit.ActiveUsableInstance);
        Touch(1100, 1000, isDown: false);
        Assert.InRange(unit.ActiveUsableInstance!.transform.Position.X - body.transform.Position.X, 0.2f, 1);
        Assert.Equal(97, DefaultPlayerInventory.GetItemCount(DS_BlastrixCurrencyProvider.DefaultBombKey));
        Assert.Empty(errors);
    }
}
