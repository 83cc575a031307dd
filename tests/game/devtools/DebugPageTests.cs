using Engine;

namespace Blastrix.Tests;

public sealed class DebugPageTests : IDisposable
{
    readonly HeadlessHost game = new();

    public DebugPageTests() => GameContent.Load();

    public void Dispose() => game.Dispose();

    enum Weather { Sun, HeavyRain }

    sealed class GoldMine
    {
        public int CoinCount { get; set; } = 5;
        public void Add100RVTickets() => CoinCount += 100;
        public Weather Weather { get; set; } = Weather.HeavyRain;
        [DebugGroup("Shaft")] public float Depth { get; set; }
        public bool IsOpen { get; set; }
        public string Owner => throw new InvalidOperationException("nobody owns it");
        public void Collapse() => throw new InvalidOperationException("on purpose");
    }

    static Button[] RowButtons => [.. Objects.FindAll<DebugRow>().SelectMany(row => row.GetComponentsInChildren<Button>())];
    static string[] Titles => [.. Objects.FindAll<DebugRow>().Select(row => row.GetComponentsInChildren<Label>()[0].Text)];

    void Play(string commands)
    {
        var script = PlayScript.Parse(commands);
        script.Start();
        Assert.True(game.Until(() => script.IsOver));
        game.Frames(3);
    }

    [Fact]
    public void An_objects_properties_are_edited_live_and_its_operations_run()
    {
        ExpectError("on purpose");
        var mine = new GoldMine();
        DebugPage.Add(mine);
        DebugPage.Open();
        game.Frames(2);
        Assert.Equal(["Gold mine", "Coin count", "Add 100 RV tickets", "Weather", "Shaft", "Depth", "Is open", "Owner", "Collapse"],
            Titles);

        Assert.Contains(Objects.FindAll<Label>(), label => label.Text == "Heavy Rain");

        var fields = Objects.FindAll<TextField>();
        Type(fields[0], "12x");
        Assert.Equal((5, "5"), (mine.CoinCount, fields[0].Text));
        Type(fields[0], "12");
        Type(fields[1], "2.5");
        foreach (var button in RowButtons) button.Click();
        Objects.FindFirst<Toggle>()!.IsOn = true;
        game.Frames();
        Assert.Equal((112, Weather.Sun, 2.5f, true), (mine.CoinCount, mine.Weather, mine.Depth, mine.IsOpen));
        Assert.Equal(("112", "nobody owns it", false), (fields[0].Text, fields[2].Text, fields[2].IsInteractable));

        DebugPage.Open("Log");
        game.Frames();
        Assert.Contains(Objects.FindAll<Label>(), label => label.Text == "Exception: InvalidOperationException: on purpose");
        Assert.Empty(Titles);
        Play("tap F1");
        Assert.Contains("Shaft", Titles);

        // A click into a field and out of it must not write an old value over a new one.
        Objects.FindAll<TextField>()[0].Focus();
        mine.CoinCount = 200;
        Play("tap Enter");
        Assert.Equal(200, mine.CoinCount);
        Play("tap Escape");
        Assert.False(DebugPage.IsOpen);

        void Type(TextField field, string text)
        {
            field.Focus();
            field.SetQuietly("");
            Play($"type {text}\ntap Enter");
        }
    }

    class Weathercock : Component
    {
        public int Turns;
        public void Squeak() { }
        [DebugOperation] string TurnAround() => $"Turned {++Turns} times";
    }

    [Fact]
    public void Marked_operations_are_there_while_their_component_is()
    {
        var cock = new SceneObject("Roof").AddComponent<Weathercock>();
        DebugPage.Open();
        game.Frames(2);
        Assert.Equal(["Roof", "Turn around"], Titles);
        RowButtons[0].Click();
        Assert.Equal(["Roof", "Turned 1 times"], Titles);
        Assert.True(game.Until(() => Titles[1] == "Turn around"));
        Objects.DestroyNow(cock);
        DebugPage.Open();
        Assert.Empty(Titles);
    }

    [Fact]
    public void A_page_with_an_entry_code_shows_nothing_without_it()
    {
        var blueprint = Assets.Find<SceneObject>("DebugPage")!.GetComponent<DebugPage>()!;
        FieldTable.Find(typeof(DebugPage), "entryCode")!.Set(blueprint, "4711");
        DebugPage.Add(new GoldMine());
        DebugPage.Open();
        game.Frames(2);
        Assert.Equal(["Entry code"], Titles);
        foreach (var code in new[] { "4712", "4711" })
        {
            Assert.Single(Titles);
            Objects.FindFirst<TextField>()!.Focus();
            Objects.FindFirst<TextField>()!.SetQuietly("");
            Play($"type {code}\ntap Enter");
        }
        Assert.Equal("Gold mine", Titles[0]);
    }
}
