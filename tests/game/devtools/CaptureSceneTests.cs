/*
 * Checks the scenes used for recording by playing them with scripts in a started game. Open sets
 * the first scene and the missing consent before Start, then enters a map and makes sure that no
 * question about consent shows. The last test starts the game twice on the same folder of saves,
 * with Quit in between.
 */
using Blastrix.VideoAd;
using Engine;

namespace Blastrix.Tests;

/// <summary>The scenes in which pictures and films of the game are made.</summary>
public sealed class CaptureSceneTests : GameStart
{
    void Open(string scene, string map)
    {
        (firstScene, consent) = (scene, null);
        Start();
        Play($"map {map}\nwait 0.5");
        Assert.Empty(OnScreen.FindShowing("AcceptAll")); // the question about data would cover the scene
    }

    [Fact]
    public void Every_kind_of_bomb_has_a_unit_that_fires_it()
    {
        Open("BombTest", "BombTestMap");
        var row = Objects.FindAll<AdBombTestVideoSetup>();
        Assert.Equal(BombPlayCommands.AllBombs.ToHashSet(), row.Select(test => test.TestedBombKey).ToHashSet());

        var fired = new List<ItemKeyProvider?>();
        foreach (var test in row)
            test.BlastrixActor.GetDataSet<DS_Blastrix>().onBlastrixUsedUsableItem += use => fired.Add(use.UsedBombItemKeyProvider);
        Play("tap Space");
        foreach (var test in row)
        {
            // Each further tap has to fire the next unit of the row within three seconds.
            Play("tap Space\nwait 3");
            Assert.Contains(test.TestedBombKey, fired);
        }
    }

    [Fact]
    public void The_page_lists_every_sequence()
    {
        Start();
        Play("state Release\ndeveloper Capture");
        Assert.Equal(Enum.GetNames<StudioSequence>().Order(), Objects.FindAll<StudioClipRow>().Select(row => row.name).Order());
    }

    [Fact]
    public void Nothing_in_a_capture_scene_changes_the_players_files()
    {
        Start();
        Play("state Release\ngive Coin 77");
        Quit();
        var before = Files();
        // Guards against comparing two empty folders.
        Assert.Contains("events.jsonl", before.Keys);

        Open("BombTest", "BombTestMap");
        Play("give Coin 5000\nwait 25");
        Assert.False(GlobalServices.TryGetService<BackendChoice>(out _));
        Quit();
        Assert.Equal(before, Files());

        // Keyed by name with the content as hex, so an added, deleted or altered file shows up.
        Dictionary<string, string> Files() =>
            Directory.GetFiles(saves).ToDictionary(file => Path.GetFileName(file), file => Convert.ToHexString(File.ReadAllBytes(file)));
    }
}
