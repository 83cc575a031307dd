/*
 * Checks the secret row of presses that opens the debug page. Begin starts the game with a small
 * blueprint of three buttons, and Place finds one of them by name. The test runs the game twice,
 * with Quit in between, to show that the unlocked button outlasts a restart.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>Access to the debug page.</summary>
public class DebugAccessTests : GameStart
{
    void Begin()
    {
        Start(more: ContentFile.FromText("Access.json", """
            { "blueprint": {
                "components": [{ "type": "CoreActor", "running": "." }, { "type": "DebugConsoleActivationState", "closeButton": "Close", "toggle": "Toggle", "validatedUserButton": "Makers" }],
                "children": [
                  { "name": "Close", "components": ["PointerEnterExitBehaviour"] }, { "name": "Toggle", "components": ["PointerEnterExitBehaviour"] },
                  { "name": "Makers", "components": ["PointerEnterExitBehaviour"] }] } }
            """));
        Until("ApplicationPrepared");
        var actor = Objects.Clone(Assets.Find<SceneObject>("Access")!).GetComponent<CoreActor>()!;
        actor.InitializeIfNot();
        actor.BeginIfNot();
    }

    /// <summary>
    /// Gives null while the button is hidden, which is how the test sees whether Makers is
    /// unlocked.
    /// </summary>
    static IPointerEnter? Place(string name) => Objects.FindAll<PointerEnterExitBehaviour>().Find(found => found.name == name);

    /// <summary>
    /// Three C and then five T in a row open the page; a missing press or a C among the T does not.
    /// </summary>
    [Theory]
    [InlineData("CCCTTTTT", true)]
    [InlineData("CCCTTTT", false)]
    [InlineData("TCCCCTCCCTTTTT", true)]  // a wrong start is ignored
    [InlineData("CCCTTCTTT", false)]
    [InlineData("CCTTTTTT", false)]
    public void A_secret_row_of_presses_opens_it_and_a_button_from_then_on(string presses, bool opens)
    {
        Begin();
        Assert.Null(Place("Makers"));
        foreach (var press in presses) Place(press == 'C' ? "Close" : "Toggle")!.OnPointerEnter(new());
        Assert.Equal((opens, opens), (DebugPage.IsOpen, Place("Makers") is not null));
        Quit();

        Begin();
        // After a row that failed there is no button to press, and the page must stay closed.
        Place("Makers")?.OnPointerEnter(new());
        Assert.Equal(opens, DebugPage.IsOpen);
        Assert.Empty(errors);
    }
}
