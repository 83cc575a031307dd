using Engine;

namespace Blastrix.Tests;

/// <summary>Buttons and toggles that play a sound and report their clicks.</summary>
public sealed class SoundEventControlTests : IDisposable
{
    readonly HeadlessHost game = new();
    readonly List<string> _heard = [];

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_click_is_heard_once_also_in_a_paused_game()
    {
        GameContent.Load(ContentFile.FromText("Controls.json", """
            { "blueprint": { "children": [
                { "name": "Shop", "components": ["Button", { "type": "BrixSoundEventCombinedButton", "buttonName": "Shop", "audioClips": [{ "AudioClip": "TabTurn", "Volume": 0.5 }] }] },
                { "name": "Music", "components": ["Toggle", { "type": "BrixSoundEventCombinedToggle", "buttonName": "Music" }] } ] } }
            """));
        EventRegistry<UIButtonClickEvent>.Register("ButtonClicked", (_, click) => _heard.Add(click.ButtonName));
        EventRegistry<PlaySoundArgs>.Register("PlaySound", (_, sound) => _heard.Add($"{sound.AudioClip!.name} {sound.Volume}"));
        var controls = Objects.Clone(Assets.Find<SceneObject>("Controls")!);
        foreach (var control in controls.GetComponentsInChildren<SoundEventControl>()) control.OnApplicationPrepare(false);
        var (button, toggle) = (controls.GetComponentInChildren<Button>()!, controls.GetComponentInChildren<Toggle>()!);

        ExpectError("no AmbrelApplicationBehaviourController"); // the test prepares the controls itself
        Clock.Scale = 0;
        Expect("Shop, TabTurn 0.5", () =>
        {
            button.Click();
            game.Frames(2); // 0.03 s
            button.Click();
        });
        Expect("Shop, TabTurn 0.5", button.Click);
        Expect("Music", () => toggle.IsOn = true);
        Expect("", () => toggle.IsOn = false);

        button.sceneObject.SetActive(false);
        Expect("", button.Click);
        button.sceneObject.SetActive(true);
        Expect("Shop, TabTurn 0.5", button.Click);
    }

    void Expect(string heard, Action click)
    {
        _heard.Clear();
        game.Frames(4);
        click();
        Assert.Equal(heard, string.Join(", ", _heard));
    }
}
