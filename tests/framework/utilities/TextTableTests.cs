/*
 * Checks the lookup of texts by key in comma-separated tables, and a dictionary that is cloned
 * with its owner. Add makes a table under the label by which the static lookup finds it. Each test
 * that uses tables starts its own HeadlessHost before adding any, and expects none from earlier
 * tests.
 */
namespace Norvane.Tests;

public class TextTableTests
{
    static TextAsset Add(string name, string text)
    {
        var asset = DataAsset.Make<TextAsset>(name);
        asset.Text = text;
        Assets.Add(asset, "TextDictionary");
        return asset;
    }

    [Fact]
    public void Texts_of_all_tables_are_found_by_their_key()
    {
        using var game = new HeadlessHost();
        // Headers and cells are trimmed, columns without a known name are ignored, and a row that
        // ends before the value column gives an empty text.
        Add("base", "Keys, Values,  ,Note\r\nLEVEL, Level ,x,shown on the map\r\nEMPTY\r\nSTAGE,Stage\r\n");
        // A table without a key column contributes nothing and does no harm.
        Add("notes", "Values\nnobody's");
        // The columns may come in any order. LEVEL is already known from the first table, so
        // "Floor" does not replace "Level".
        Add("more", "Note,Values,Keys\n,Gold,GOLD\n,Floor,LEVEL");
        Assert.Equal("Level", TDS.Level);
        Assert.Equal("Stage", TDS.Stage);
        Assert.Equal("", TD.Get("EMPTY"));
        Assert.Equal("Gold", TD.Get("GOLD"));
        // Keys are case-sensitive.
        Assert.Throws<KeyNotFoundException>(() => TD.Get("Level"));
    }

    [Fact]
    public void Without_tables_no_text_is_found()
    {
        using var game = new HeadlessHost();
        Assert.Throws<KeyNotFoundException>(() => TD.Get("LEVEL"));
    }

    [Fact]
    public void An_asset_reads_the_columns_it_names()
    {
        using var game = new HeadlessHost();
        var texts = DataAsset.Make<ColumnRowDictionary>();
        // The key x occurs twice, and its first row wins.
        Set("textAssets", new List<TextAsset> { Add("a", "id,de,en\nx,eins,one\nx,zwei,two") });
        Set("keyColumn", "id");
        Set("valueColumn", "en");
        texts.Initialize();
        Assert.Equal("one", texts["x"]);
        Assert.False(texts.ContainsKey("y"));

        void Set(string field, object value) => FieldTable.Find(typeof(ColumnRowDictionary), field)!.Set(texts, value);
    }

    [Fact]
    public void Counts_by_name_are_cloned_with_their_owner()
    {
        var store = DataAsset.Make<Store>();
        store.Counts["gold"] = 5;
        var clone = Objects.Clone(store);
        // Changed after cloning, to show that the clone has a dictionary of its own.
        store.Counts["gold"] = 6;
        Assert.Equal(5, clone.Counts["gold"]);
    }

    class Store : DataAsset { public StringIntDictionary Counts = []; }
}
