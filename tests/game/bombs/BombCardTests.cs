/*
 * Checks that a bomb's card plays its film only if the bomb has one and is not locked. The card
 * built here has two children, a film screen and a picture, and the item's data sets select the
 * case. The card is started, watched and stopped twice, so the second showing also proves that the
 * first left nothing behind that changes the result.
 */
using Engine;

namespace Blastrix.Tests;

public class BombCardTests : BombYard
{
    [Theory]
    [InlineData("Film", false, "no film, then Two")]
    [InlineData("Film", true, "no film, then no film")]
    [InlineData("", false, "no film, then no film")]
    public void A_card_shows_the_film_of_a_bomb_that_the_player_has(string film, bool isLocked, string seen)
    {
        Load("", others: [
            ContentFile.FromText("pictures.json", """{ "list": "Sprite", "assets": ["One", "Two"] }"""),
            ContentFile.FromText("Film.json", """{ "type": "VideoClip", "frames": ["One", "Two"], "framesPerSecond": 1 }"""),
            ContentFile.FromText("Card.json", """
                { "blueprint": {
                    "components": ["CoreActor", { "type": "BrixItemKeyManifest", "value": "TestItem" },
                      { "type": "ACM_BombVideoFrame", "videoPlayer": "Film", "hasVideoSceneObjects": ["Film"], "hasNoVideoSceneObjects": ["Picture"] }],
                    "children": [{ "name": "Film", "rect": "Fill", "components": ["Image", "VideoPlayer"] }, { "name": "Picture", "rect": "Fill" }] } }
                """)]);
        var item = Item("TestItem");
        item.GetDataSet<DS_BombItem>().VideoClipHandle.AssetReference = new(film);
        if (isLocked) item.GetDataSet<DS_LockedItem>().Lock = new ShutLock();

        var card = Objects.Clone(Assets.Find<SceneObject>("Card")!).GetComponent<CoreActor>()!;
        var screen = card.transform.Find("Film")!.sceneObject;
        // The film counts as seen only if its screen is active and the picture is not. With both
        // shown or both hidden, the answer is "no film" too.
        string Seen() => screen.ActiveSelf != card.transform.Find("Picture")!.sceneObject.ActiveSelf && screen.ActiveSelf
            ? screen.GetComponent<Image>()!.Sprite!.name : "no film";
        for (var showing = 0; showing < 2; showing++)
        {
            card.InitializeIfNot();
            card.BeginIfNot();
            var first = Seen();
            // At one frame per second, 1.5 s falls into the second frame, hence Two.
            game.Seconds(1.5f);
            Assert.Equal(seen, $"{first}, then {Seen()}");
            card.StopIfNot();
            game.Frames();
            Assert.Null(LoadableRegistry<VideoClip>.GetAsset("Film"));
        }
    }
}
