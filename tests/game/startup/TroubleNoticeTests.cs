/*
 * Provokes failures and looks for the words on the screen that tell the player about them. Saving
 * is blocked by a folder in the place of a file, and starting by a blueprint path that leads
 * nowhere. Reads searches the labels on screen, while Eventually keeps the game running until the
 * writing thread has caught up.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>The player is told when saving or starting fails.</summary>
public class TroubleNoticeTests : SavedDig
{
    static bool Reads(string text) => Objects.FindAll<Label>().Exists(label => label.Text.Contains(text));

    [Fact]
    public void A_notice_stays_while_saving_fails()
    {
        const string notice = "not being saved";
        ExpectError("cannot be saved");
        StartAndLoadMap();
        // Earlier changes have to be on disk before the way is blocked, so that the failure
        // belongs to the coins added below.
        SaveStore.Local.Flush();
        // A folder with this name keeps a file of the same name from being written, which makes
        // saving fail until the folder is deleted.
        var blocker = Directory.CreateDirectory(Path.Combine(saves, "Default.save.tmp"));
        DefaultPlayerInventory.AddItem(DS_BlastrixCurrencyProvider.CoinKey, 5, saveImmediately: true);
        Assert.True(Eventually(() => Reads(notice)));
        game.Seconds(3);
        Assert.True(Reads(notice));

        blocker.Delete();
        Assert.True(Eventually(() => !Reads(notice)));
        // A second store reads from disk, so the 5 coins prove that the failed save was made up
        // for without another change.
        Assert.Equal(5, new SaveStore(saves).Load<InventoryData?>("Global-InventoryData", "Default.save", null)!
            .GetItemCount(DS_BlastrixCurrencyProvider.CoinKey));
    }

    // Files are written on another thread, which takes real time.
    bool Eventually(Func<bool> condition) => SpinWait.SpinUntil(() => game.Until(condition, 0.1f), TimeSpan.FromSeconds(30));

    [Theory]
    [InlineData(false)] // an error that does not stop the start
    [InlineData(true)]
    public void A_dialog_tells_of_a_start_that_fails(bool fails)
    {
        ExpectError("no main blueprint");
        var preload = File.ReadAllText(Path.Combine(Folders.Content, "scenes/Preload.json"));
        // Puts the broken path in front of a key that the scene already has. In the other case the
        // scene stays as it is and just an error with similar words is logged, which must not open
        // the dialog.
        if (fails)
            preload = preload.Replace("\"waitForRuntimeInitializing\"", "\"mainBlueprintPath\": \"Gone\", \"waitForRuntimeInitializing\"");
        Start(null, ContentFile.FromText("scenes/Preload.json", preload));
        if (!fails) Log.Error("There is no main blueprint, it seems.");

        game.Seconds(16);
        Assert.Equal(fails, Reads("CANNOT START"));
        Assert.Equal(fails, Reads("no main blueprint"));
    }

    [Fact]
    public void The_dialog_about_broken_content_needs_none()
    {
        // No Start is called here, so the dialog has to build itself on a bare host.
        game = new();
        FatalDialog.ShowBrokenContent("The content is gone.");
        game.Frames(2);
        Assert.True(Reads("The content is gone."));
        Assert.NotNull(Shown("Okay"));
    }
}
