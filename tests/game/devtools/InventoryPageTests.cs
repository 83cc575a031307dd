using Engine;

namespace Blastrix.Tests;

/// <summary>The developer options' pages for the inventory and the serializer.</summary>
public sealed class InventoryPageTests : GameStart
{
    static void Own(string item, int count) => Item(item).SetToDefaultInventory(count);
    static string Rows => string.Join(' ', Objects.FindAll<InventoryDebuggerItemDisplay>().Select(row => row.ItemId).Order());

    void Begin(string page)
    {
        Start();
        Until("ApplicationPrepared");
        Play($"state Release\nnofinds\ndeveloper {page}\nwait 0.3");
    }

    [Fact]
    public void A_misspelt_name_finds_an_item_whose_count_can_be_changed()
    {
        Begin("Inventory");
        Own("Copper", 5);
        Play("tap Escape\ntap 2\nclick AllSearch\ntype dynamytelauncher\ntap Escape\nwait 0.1");
        Assert.Contains("DynamiteLauncher", Rows);
        Assert.DoesNotContain("Copper", Rows);

        Play("push DynamiteLauncher/Add\nwait 0.1");
        Assert.Equal(0, Count("DynamiteLauncher")); // no amount was typed
        Play("click DynamiteLauncher/Amount\ntype 15\ntap Enter\nclick DynamiteLauncher/Count\ntap Backspace\ntap Backspace\ntype 3x\ntap Enter\nwait 0.1");
        Assert.Equal(15, Count("DynamiteLauncher")); // 3x is no number
        Play("click DynamiteLauncher/Count\ntap Backspace\ntap Backspace\ntype 3\ntap Enter\nwait 0.1");
        Assert.Equal(3, Count("DynamiteLauncher"));
        Play("push DynamiteLauncher/Remove\npush Held\nwait 0.1");
        Assert.Equal(0, Count("DynamiteLauncher"));
        Assert.Contains("Copper", Rows); // the other tab has its own search
        Assert.DoesNotContain("DynamiteLauncher", Rows);

        Play("tap 2\ndeveloper Options\ndeveloper Inventory\nwait 0.1");
        Assert.Contains("Copper", Rows); // opens with the held items again
    }

    [Fact]
    public void Changes_of_the_game_appear_without_disturbing_what_is_being_typed()
    {
        Begin("Inventory");
        Own("Copper", 5);
        game.Frames(2);
        Assert.Contains("Copper", Rows);
        Play("click HeldSearch\ntype coper\nwait 0.1");
        Own("Gold", 2);
        game.Frames(2);
        Assert.Equal("Copper", Rows);

        Play("click Copper/Count\nwait 0.1");
        Own("Copper", 6);
        Play("tap Enter\nwait 0.1"); // nothing was typed, so the old number must not come back
        Assert.Equal(6, Count("Copper"));
        Assert.Equal("6", Objects.FindAll<TextField>().Find(field => field.name == "Count")!.Text);
    }

    [Fact]
    public void Everything_that_the_serializer_page_saves_comes_back()
    {
        Begin("Serializer");
        var page = Objects.FindFirst<BinarySerializerTestSaveAndLoadKey>()!;
        page.ProveRoundTrip();
        Assert.Contains(Log.Recent, entry => entry.Message.Contains("have survived the round trip"));
        // Each button can be pressed in any order.
        foreach (var part in new Component[] { page, Objects.FindFirst<BinarySerializerDatasetTesting>()!,
            Objects.FindFirst<BinarySerializerMovedFromTesting>()! })
            foreach (var operation in part.GetType().GetMethods().Where(method => method.IsDefined(typeof(DebugOperationAttribute), false)))
                operation.Invoke(part, null);
        Assert.Contains(Log.Recent, entry => entry.Message.EndsWith("Dataset loaded successfully!"));
        Assert.Empty(errors);
    }
}

public class ItemSearchTests
{
    [Theory]
    [InlineData("Gold_ItemKP", " ", true)]
    [InlineData("Gold_ItemKP", "gold itemkp", true)]
    [InlineData("Gold_ItemKP", "gold", true)]
    [InlineData("Ruby_ItemKP", "rubyitemkp", true)]
    [InlineData("Ruby_ItemKP", "ry", false)]
    public void Names_match_with_some_errors(string name, string search, bool matches) =>
        Assert.Equal(matches, DefaultPlayerInventoryDebugger.IsFuzzyMatch(name, search));
}
