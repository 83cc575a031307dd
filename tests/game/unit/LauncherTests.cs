using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class LauncherTests : UnitYard
{
    const string equips = """{ "type": "State_SpawnSelectedUsableControllers" },""";
    readonly List<string> told = [];

    IActor Launcher(string item) => unit.GetDataSet<DS_BlastrixUsablesController>().ControllerInstances[Item(item)];
    void Request(Vector2 direction = default) => EventRegistry<FireRequest>.Raise(unit, "FireRequest", new(direction));

    void Own(string item, int count)
    {
        inventory.SetItemCount(Item(item), count, false);
        if (!Data.SelectedBombKeys.Contains(Item(item))) Data.SelectedBombKeys.Add(Item(item));
    }

    string Told()
    {
        var text = string.Join(' ', told);
        told.Clear();
        return text;
    }

    [Fact]
    public void A_bomb_is_paid_dropped_and_forgotten_in_one_order()
    {
        Start(equips);
        Own("Sticky", 2);
        Data.SelectedBombKey = Item("Sticky");
        inventory.onItemRemoved += (_, _) => told.Add("paid");
        Data.onActiveUsableInstanceChanged += (_, _, bomb) =>
        {
            told.Add(bomb is null ? "free" : "busy");
            if (bomb is null) return;
            bomb.onActorBegin += _ => told.Add("begun");
            bomb.onActorCancelOrFinish += end => told.Add(end.EventID);
        };
        Data.onBlastrixSpawnedUsableItem += _ => told.Add("spawned");
        Data.onBlastrixUsedUsableItem += use =>
            told.Add(use.UsingBlastrix == unit && use.Requester == Launcher("Sticky") ? "used" : "used by somebody");
        EventRegistry<BlastrixUseBombRequestArgs>.Register(unit, "BombUsed", (_, use) => told.Add("told"));
        ((Actor)Launcher("Sticky")).GetComponentInChildren<Gun>()!.Loaded = _ => told.Add("loaded");
        Launcher("Sticky").GetDataSet<DS_BlastrixUsableItemLauncher>().onFireActorInstanceChanged += (_, bomb) =>
            told.Add(bomb is null ? "empty" : "fired");

        Request(Vector2.UnitX);
        Assert.Equal("paid busy loaded begun spawned used told fired", Told());
        var bomb = Data.ActiveUsableInstance!;
        Assert.Equal((Vector3.UnitX, unit), (Round(bomb.GetDataSet<DS_Bomb>().SpawnedDirection), bomb.FinalUser));
        Request();
        game.Seconds(0.45f);
        Request();
        Assert.Equal("", Told());
        game.Seconds(0.1f);
        Assert.Equal("free StopBlastrixUsableItem empty", Told());
        Request(); // the cooldown has only just started
        Assert.InRange(Data.RemainingCooldown, 0.4f, 0.5f);
        Assert.Equal(1, inventory.GetItemCount(Item("Sticky")));
        game.Seconds(0.5f);
        Request();
        Assert.StartsWith("paid busy", Told());
        Assert.Empty(errors);
    }

    [Theory]
    [InlineData("another bomb")]
    [InlineData("death")]
    [InlineData("no longer carried")]
    public void A_bomb_ends_with_its_launcher_and_with_the_unit(string reason)
    {
        Start(equips);
        Own("Sticky", 1);
        Data.SelectedBombKey = Item("Sticky");
        var launcher = Launcher("Sticky").GetDataSet<DS_BlastrixUsableItemLauncher>();
        var hat = launcher.LaunchedRigidbodyOnBlastrixDied = new SceneObject("Hat").AddComponent<Body>();
        Request();
        var bomb = Data.ActiveUsableInstance!;
        if (reason == "another bomb") Data.SelectedBombKey = Item("Blast");
        else if (reason == "death") Set("Health", 0);
        else Data.SelectedBombKeys.Remove(Item("Sticky"));
        Assert.Equal((false, null, null), (bomb.IsRunning, Data.ActiveUsableInstance, launcher.FireActorInstance));

        game.Frames(2);
        Assert.Equal(reason == "death", hat.Velocity.Y > 3 && hat.Velocity.X <= 0);
        if (reason == "death") Set("Health", -1); // once is enough
        Assert.Empty(errors);
    }

    [Theory]
    // The direction in which the player steers, and those of a free launcher and one that is limited to 30 degrees down and 45 up.
    [InlineData(0, 0, 0, 0)]
    [InlineData(1, 1, 45, 45)]
    [InlineData(0.01f, 1, 89, 45)]
    [InlineData(1, -1, -45, -30)]
    [InlineData(-1, 2, 117, 135)]
    [InlineData(-1, -2, -117, -150)]
    public void Launchers_look_where_the_player_steers(float x, float y, float free, float limited)
    {
        Load(equips, ware: """
            { "name": "Gun", "keywords": [{ "Key": "Kind", "StringValue": "Gun" }], "usable": { "ControllerModule": "GunLauncher" } },
            { "name": "Cannon", "keywords": [{ "Key": "Kind", "StringValue": "Cannon" }], "usable": { "ControllerModule": "CannonLauncher" } },
            """);
        Begin();
        foreach (var (item, expected) in (ReadOnlySpan<(string, float)>)[("Gun", free), ("Cannon", limited)])
        {
            Own(item, 1);
            Data.SelectedBombKey = Item(item);
            var input = unit.GetDataSet<DS_InputDataset>();
            (input.InputDirection, input.HasDirectionalInput) = (new(x, y), x != 0);
            game.Seconds(1.5f);
            var launcher = Launcher(item).MovementTransform;
            Assert.Equal(expected, MathF.Atan2(launcher.Up.Y, launcher.Up.X) * 180 / MathF.PI, 1f);
            Assert.Equal(x < 0 ? -1 : 1, launcher.LocalScale.X);

            // When it is deselected and selected again, it must not be mirrored twice.
            Data.SelectedBombKey = Item("Blast");
            Assert.Equal(Vector3.One, launcher.LocalScale);
        }
        Assert.Empty(errors);
    }

    static Vector3 Round(Vector3 value) => new(MathF.Round(value.X, 4), MathF.Round(value.Y, 4), MathF.Round(value.Z, 4));
}
