/*
 * Tests the life of assets whose bulk is loaded on demand: sharing, releasing, failing and
 * referring to them from content. Picture stands for such an asset and shows in IsThere whether
 * its bulk is present. Loads answer later, so the tests run frames with game.Until before they
 * read a result.
 */
namespace Engine.Tests;

public class AssetLoadingTests : IDisposable
{
    readonly HeadlessHost game = new();
    public void Dispose() => game.Dispose();

    class Picture : DataAsset, IBulkyAsset
    {
        public volatile bool IsThere;
        [RunTime] public Exception? Fault;
        /// <summary>
        /// A Fault set by a test is thrown here instead of loading, which is how a broken file is
        /// imitated.
        /// </summary>
        public void BringBulk() => IsThere = Fault is null ? true : throw Fault;
        public void DropBulk() => IsThere = false;
    }

    static Picture Make(string name)
    {
        var picture = DataAsset.Make<Picture>(name);
        Assets.Add(picture, "pictures");
        return picture;
    }

    [Fact]
    public void One_load_is_shared_and_the_last_release_frees_it()
    {
        var picture = Make("Moon");
        var first = Assets.Load<Picture>("Moon");
        // The short name and the path with its folder lead to the same picture.
        var second = Assets.Load<Picture>("pictures/Moon");
        Assert.False(first.IsDone);
        Assert.True(game.Until(() => first.IsDone && second.IsDone));
        Assert.True(first.Result == picture && second.Result == picture && picture.IsThere && first.Task.IsCompletedSuccessfully);

        first.Release();
        // Releasing the same load again must not count, or it would take away the hold of the
        // second one.
        first.Release();
        Assert.Equal(1, Assets.HoldersOf(picture));
        second.Release();
        // No frames run here, so the bulk must go without waiting for one; the wait gives up after
        // 5 s.
        Assert.True(SpinWait.SpinUntil(() => !picture.IsThere, 5000));

        var third = Assets.Load<Picture>("Moon");
        // Released before it is done: the load still completes, so nobody waits in vain, but it
        // has no result.
        third.Release();
        Assert.True(game.Until(() => third.IsDone));
        Assert.Null(third.Result);
    }

    [Theory]
    [InlineData("Sun", typeof(FileNotFoundException))]
    [InlineData("Broken", typeof(InvalidDataException))]
    public void A_failed_load_answers_without_a_result_and_its_task_throws(string name, Type error)
    {
        ExpectError(name == "Sun" ? "There is no Picture Sun" : "invalid data");
        Make("Broken").Fault = new InvalidDataException();
        var load = Assets.Load<Picture>(name);
        var answers = 0;
        load.Completed += () => answers++;
        // Even a name that doesn't exist is answered later, not during Load, so a handler added
        // right after the call isn't too late.
        Assert.Equal(0, answers);
        Assert.True(game.Until(() => load.IsDone));
        Assert.Equal((1, null), (answers, load.Result));
        // Task.Exception is an AggregateException, so the real error is the inner one.
        Assert.IsType(error, load.Task.Exception!.InnerException);
    }

    class Album : DataAsset { public AssetReference<Picture>? Cover; public PictureReference? Back; }
    class PictureReference : AssetReference<Picture>;

    [Fact]
    public void References_know_their_asset_only_while_it_is_loaded()
    {
        Make("Moon");
        Content.Load([ContentFile.FromText("Songs.json", """{ "type": "Album", "Cover": "pictures/Moon", "Back": "Moon" }""")],
            typeof(Album).Assembly);
        var album = Assets.Find<Album>("Songs")!;
        Assert.True(album.Cover!.RuntimeKeyIsValid() && album.Back!.RuntimeKeyIsValid() && !new PictureReference().RuntimeKeyIsValid());

        // Asking twice gives the same load, and the one ReleaseAsset below is enough to end it.
        Assert.Same(album.Cover.LoadAsset(), album.Cover.LoadAsset());
        Assert.Null(album.Cover.Asset);
        Assert.True(game.Until(() => album.Cover.Asset is not null));
        album.Cover.ReleaseAsset();
        Assert.Null(album.Cover.Asset);

        // A reference to a missing asset is already an error when the content is read, long before
        // someone loads it.
        var error = Assert.Throws<BrokenContentException>(
            () => Content.Load([ContentFile.FromText("B.json", """{ "type": "Album", "Cover": "Mars" }""")], typeof(Album).Assembly));
        Assert.Contains("Unknown Picture \"Mars\"", error.Message);
    }

    [Fact]
    public void Unused_memory_is_freed_on_request()
    {
        var asked = 0;
        Assets.FreeingUnused += () => asked++;
        var request = Assets.FreeUnused();
        // The request waits for the next frame; listeners are not called from within FreeUnused.
        Assert.Equal((false, 0), (request.IsDone, asked));
        game.Frames();
        Assert.Equal((true, 1), (request.IsDone, asked));
    }
}
