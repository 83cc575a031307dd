/*
 * Feeds short JSON texts to the content loader and checks what their abbreviations become in the
 * finished assets. A test passes path and text pairs to Load, which hands them to Content.Load,
 * and then reads the result from Assets under the file name without its extension or the name
 * given in a list. The small classes nested here are the types that the JSON names. The last test
 * turns this round: there loading must throw, and the first error must point at the faulty file.
 */
namespace Engine.Tests;

/// <summary>Short notations in content: assets that extend others, and names for colours, drawing orders and text styles.</summary>
public class NotationTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case and disposes it afterwards, so
    /// a host lives for one case.
    /// </summary>
    readonly HeadlessHost game = new();
    public void Dispose() => game.Dispose();

    class Stats { public int Health, Speed; }
    class Monster : DataAsset { public Stats Stats = new(); public List<int> Loot = []; public Color Tint; }
    class BossMonster : Monster { public int Phases; }

    /// <summary>
    /// Veil is defined through Night, so a colour may refer to another one and change its opacity.
    /// </summary>
    const string theme = """{ "colors": { "Night": "#204060", "Veil": "Night 50%" } }""";
    const string orders = """{ "orders": { "Unit": 50 } }""";

    /// <summary>
    /// The assembly of the tests goes along because the JSON names types declared here, such as
    /// Monster.
    /// </summary>
    static void Load(params (string Path, string Text)[] files) =>
        Content.Load(files.Select(file => ContentFile.FromText(file.Path, file.Text)), typeof(NotationTests).Assembly);

    /// <summary>
    /// Follows the chain A, King, Rat: Health 100 comes from King, Speed 3 from Rat, and Loot is
    /// Rat's [1, 2] with index 1 set to 9. Prince writes the whole list, which replaces the
    /// inherited one instead of adding to it.
    /// </summary>
    [Fact]
    public void An_asset_inherits_from_its_base_and_shares_nothing_with_it()
    {
        // Heirs stand before their bases here, A before King and King before Rat, so loading must
        // not depend on the order of definition.
        Load(("A.json", """{ "extends": "King", "set": { "Loot[1]": 9 } }"""),
            ("Monsters.json", """
            { "list": "Monster", "assets": [
                { "name": "King", "type": "BossMonster", "extends": "Rat", "Stats": { "Health": 100 }, "Phases": 2 },
                { "name": "Prince", "extends": "King", "Loot": [5] },
                { "name": "Rat", "Stats": { "Health": 1, "Speed": 3 }, "Loot": [1, 2] } ] }
            """));

        // A names no type itself; that it is found as a BossMonster shows that the type is
        // inherited too.
        var (heir, rat) = (Assets.Find<BossMonster>("A")!, Assets.Find<Monster>("Rat")!);
        Assert.Equivalent(new Stats { Health = 100, Speed = 3 }, heir.Stats);
        Assert.Equal(2, heir.Phases);
        Assert.Equal([1, 9], heir.Loot);
        Assert.Equal([5], Assets.Find<BossMonster>("Prince")!.Loot);
        // These two would fail if an heir wrote into the Stats object or the list of its base
        // instead of its own copy.
        Assert.Equal(1, rat.Stats.Health);
        Assert.Equal([1, 2], rat.Loot);
        Assert.Equal(["A", "King", "Prince", "Rat"], Assets.FindAll<Monster>().Select(monster => monster.name));
    }

    [Theory]
    [InlineData("Night", 1)]
    [InlineData("Night 25%", 0.25f)]
    [InlineData("Veil", 0.5f)]
    public void A_colour_is_written_by_name(string written, float alpha)
    {
        Load(("Theme.json", theme), ("Rat.json", $$"""{ "type": "Monster", "Tint": "{{written}}" }"""));
        // The alpha is compared as a float, so rounding it to a byte would show: 0.25 would become
        // 64 / 255, about 0.251.
        Assert.Equal(((Color)new Color32(0x20, 0x40, 0x60)).WithAlpha(alpha), Assets.Find<Monster>("Rat")!.Tint);
    }

    /// <summary>
    /// The written values bring their own quotation marks, so that the last case can be a bare
    /// number. With Unit at 50, "Unit+2" gives 52 and "Unit-3" gives 47.
    /// </summary>
    [Theory]
    [InlineData("\"Unit\"", 50)]
    [InlineData("\"Unit+2\"", 52)]
    [InlineData("\"Unit-3\"", 47)]
    [InlineData("-7", -7)]
    public void A_drawing_order_is_written_by_name(string written, int order)
    {
        Load(("Orders.json", orders),
            ("A.json", $$"""{ "blueprint": { "components": [{ "type": "SpriteRenderer", "sortingOrder": {{written}} }] } }"""));
        Assert.Equal(order, Assets.Find<SceneObject>("A")!.GetComponent<SpriteRenderer>()!.SortingOrder);
    }

    /// <summary>
    /// The style sets both values, but the label has its own outline, so 2 stays and just the font
    /// size of 90 is taken over. The style is written after the outline, which shows that the order
    /// of the fields does not decide.
    /// </summary>
    [Fact]
    public void A_label_takes_its_style_except_for_what_it_says_itself()
    {
        Load(("Title.json", """{ "type": "TextStyle", "fontSize": 90, "outline": 9 }"""),
            ("A.json", """{ "blueprint": { "rect": "Fill", "components": [{ "type": "Label", "outline": 2, "style": "Title" }] } }"""));

        var label = Objects.Clone(Assets.Find<SceneObject>("A")!).GetComponent<Label>()!;
        Assert.Equal(90, label.FontSize);
        Assert.Equal(2, label.Outline);
    }

    /// <summary>
    /// Each text is loaded as Wrong.json beside a valid theme and valid orders, so names such as
    /// Night, Unit and Theme.json in the messages refer to those.
    /// </summary>
    [Theory]
    [InlineData("""{ "type": "Monster", "Tint": "Nihgt" }""", "Unknown colour \"Nihgt\". Did you mean \"Night\"?")]
    [InlineData("""{ "type": "Monster", "Tint": "Night 0.5" }""", "Invalid opacity")]
    [InlineData("""{ "colors": { "Night": "#000000" } }""", "Duplicate colour \"Night\", also defined in Theme.json(1)")]
    [InlineData("""{ "orders": { "Hat": "Unit+x" } }""", "Invalid offset")]
    [InlineData("""{ "extends": "Nobody" }""", "Unknown asset \"Nobody\"")]
    [InlineData("""{ "list": "Monster", "assets": ["Rat", { "name": "B", "type": "TextStyle", "extends": "Rat" }] }""",
        "cannot extend \"Rat\"")]
    [InlineData("""{ "list": "Monster", "assets": [{ "name": "A", "extends": "B" }, { "name": "B", "extends": "A" }] }""",
        "extends itself")]
    public void An_invalid_value_is_reported_with_file_and_line(string text, string message)
    {
        var error = Assert.Throws<BrokenContentException>(() => Load(("Theme.json", theme), ("Orders.json", orders), ("Wrong.json", text)));
        Assert.StartsWith("Wrong.json(1): ", error.Errors[0]);
        Assert.Contains(message, error.Errors[0]);
    }
}
