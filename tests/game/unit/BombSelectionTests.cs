using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class BombSelectionTests : UnitYard
{
    const string choice = """{ "type": "State_SetPlayerDefaultBomb" },""";
    const string list = """{ "type": "State_InitializeSelectedBombs", "bombsRepresentationList": "Bombs" },""";
    const string stock =
        """{ "type": "State_ResetDefaultBombCount", "multiplier": { "key": "Count" }, "defaultBombProviderList": "Supplies" },""";
    const string sync = """{ "type": "State_SyncContainedBombsToSelected", "bombsRepresentationList": "Bombs" },""";
    const string back = """{ "type": "State_PlayerSwitchToDefaultBomb", "skillGK": "Skill" },""";

    string Selection => string.Join(' ', Data.SelectedBombKeys.Select(bomb => bomb == Data.SelectedBombKey ? $"[{bomb.name}]" : bomb.name));

    void Own(string item, int count) => inventory.SetItemCount(Item(item), count, false);
    int Count(string item) => inventory.GetItemCount(Item(item));

    /// <summary>Starts the service for the player's default bomb on a day in May.</summary>
    static IPlayerDefaultBombService Choose(int day, int month = 5)
    {
        Clock.WallClock = () => new(new DateTime(2031, month, day, 12, 0, 0));
        if (!GlobalDataSets.TryGetDataSet<DS_PlayerDefaultBombGlobal>(out _))
        {
            GlobalDataSets.SetDataSet(new DS_PlayerDefaultBombGlobal
            {
                DefaultBombs = Assets.Find<ItemRepresentationList>("Supplies")!, InitialDefaultBomb = Item("BlastSupply")
            });
            GlobalDataSets.SetDataSet(
                new DS_PlayerDefaultBombGlobalPersistent { SelectedDefaultBomb = Item("Blast").Key, IsPersistent = true });
        }
        return new SceneObject("Choice").AddComponent<APS_PlayerDefaultBomb>();
    }

    [Fact]
    public void The_selection_follows_what_the_player_owns()
    {
        Load(choice + list + sync + back);
        Choose(day: 1);
        Own("Blast", 30);
        Own("Sticky", 2);
        Begin();
        Assert.Equal("[Blast] Sticky", Selection); // the chain bomb comes first in the list, but the player has none
        Own("Chain", 1);
        Assert.Equal("[Blast] Chain Sticky", Selection);

        DropLastSticky();
        game.Frames(3);
        Assert.Equal("Blast Chain [Sticky]", Selection); // the last one is still burning
        game.Seconds(0.6f);
        Assert.Equal("[Blast] Chain", Selection);

        game.Seconds(0.5f);
        DropLastSticky();
        Data.SelectedBombKey = Item("Chain");
        game.Seconds(0.6f);
        Assert.Equal("Blast [Chain]", Selection); // selected while the last one was burning
        Assert.Empty(errors);

        void DropLastSticky()
        {
            Own("Sticky", 1);
            Assert.True(Data.TrySetSelectedBombKey(Item("Sticky")));
            Assert.True(unit.GetDataSet<IBlastrixBombBlueprintController>().TryGetBombBlueprint(Item("Sticky"), true, out _));
            Assert.True(Drop("Sticky", out _));
        }
    }

    [Fact]
    public void A_run_begins_with_a_full_stock_of_the_chosen_default_bomb()
    {
        Load(choice + list + stock);
        var chosen = Choose(day: 1);
        Own("Sticky", 7);
        Begin();
        Assert.Equal((30, 0, "[Blast] Sticky"), (Count("Blast"), Count("Sticky"), Selection));
        // Halves are rounded to the even number.
        foreach (var (multiplier, expected) in (ReadOnlySpan<(float, int)>)[(1.5f, 45), (0.75f, 22), (0.7834f, 24)])
        {
            Set("Count", multiplier);
            Assert.Equal(expected, Count("Blast"));
        }
        Set("Count", 1);

        IActor? told = null;
        BRIXPlayerHelper_Blastrix.onPlayerBlastrixDefaultBombProviderChanged += (_, _) => told = BRIXPlayerHelper_Blastrix.BlastrixActor;
        chosen.SelectedDefaultBombProvider = Item("StickySupply");
        // Its bomb is already in the selection, so the first slot does not change.
        Assert.Equal((0, 15, "Blast [Sticky]"), (Count("Blast"), Count("Sticky"), Selection));
        Assert.Equal((unit, Item("Sticky"), 15),
            (told, BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb, chosen.InitialDefaultBombCount));
        Assert.Empty(errors);
    }

    [Fact]
    public void A_default_bomb_that_is_not_owned_is_lent_for_some_runs_a_day()
    {
        Load();
        Item("StickySupply").GetDataSet<DS_DefaultBombProvider>().FreeMaxUsage = 2;
        var service = Choose(day: 3);
        Assert.Equal((Item("BlastSupply"), true, 1),
            (service.SelectedDefaultBombProvider, service.SelectedDefaultBombUsageData.IsInfiniteUsage, Count("BlastSupply")));
        service.SelectedDefaultBombProvider = Item("StickySupply");
        var usage = service.SelectedDefaultBombUsageData;
        Assert.Equal(2, usage.RemainingUsage);

        // The same day, the next one, and a month later.
        foreach (var (day, month, left) in (ReadOnlySpan<(int, int, int)>)[(3, 5, 0), (4, 5, 2), (4, 6, 2)])
        {
            usage.RemainingUsage = 0;
            Objects.DestroyNow(((Component)service).sceneObject);
            service = Choose(day, month);
            Assert.Equal((Item("StickySupply"), left), (service.SelectedDefaultBombProvider, usage.RemainingUsage));
        }
        usage.RemainingUsage = 0;
        Clock.WallClock = () => new(new DateTime(2031, 6, 5, 0, 0, 1));
        game.Seconds(10);
        Assert.Equal(2, usage.RemainingUsage); // the game has kept running after midnight
        Own("StickySupply", 1);
        Assert.True(usage.IsInfiniteUsage);
    }
}
