/*
 * Checks how data sets are kept for a context: alone, under a key, in an indexed list or in the
 * global store. Item is a context whose installer supplies a Number. Number notes when it is
 * initialized and removed, and binds itself under INumber as well, so the tests can see that both
 * types lead to the same object. The tests that use the stores run inside a HeadlessHost, while
 * the one for save keys calls a pure function.
 */
namespace Norvane.Tests;

public class DataSetStoreTests
{
    interface INumber;

    class Number : DataSet<Number>, INumber
    {
        public int Value;
        [RunTime] public List<string> Hooks = [];
        /// <summary>
        /// Without this binding a lookup by INumber would find nothing. It has to follow each
        /// replacement, which the tests check after setting a second Number.
        /// </summary>
        protected override void OnBindAdditional(IDataSetContext? context) => BindField<INumber>(context);
        protected override void OnInitializeData(IDataSetContext? context) => Hooks.Add("in");
        public override void OnRemoveData(IDataSetContext? context)
        {
            base.OnRemoveData(context);
            Hooks.Add("out");
        }
    }

    class Item : SODataSetContext
    {
        public DSInstaller<Number> Number = new();
        protected override IEnumerable<IDataSetInstaller> GetInstallers() => [Number];
    }

    [Fact]
    public void A_context_owns_its_data_until_it_goes()
    {
        using var game = new HeadlessHost();
        var asset = DataAsset.Make<Item>("item");
        IDataSetContext item = asset;
        List<DataChangeArgs<Number>> told = [];
        DataSetRegistry<Number>.RegisterDataChanged(item, told.Add);
        item.PrepareDataIfNot();
        var first = item.GetDataSet<Number>();
        Assert.Same(first, item.GetDataSet<INumber>());
        // The listener was registered before the installation, so the empty list shows that the
        // first data set is not reported as a change.
        Assert.Empty(told);

        var second = new Number();
        item.SetDataSet(second);
        Assert.Equal([new(item, first, second, false)], told);
        // The replaced set gets its "out" at once, not when the context is removed.
        Assert.Equal(["in", "out"], first.Hooks);
        Assert.Same(second, item.GetDataSet<INumber>());

        asset.RemoveData();
        Assert.True(told[^1] is { IsRemoved: true, IsContextEntryRemoving: true });
        Assert.False(item.TryGetDataSet<Number>(out _));
        Assert.Throws<KeyNotFoundException>(() => item.GetDataSet<Number>());

        // After it is installed again, it is found under all types as before.
        item.PrepareDataIfNot();
        // The installer brings back its own object, not the one that was set later.
        Assert.Same(first, item.GetDataSet<INumber>());
    }

    [Fact]
    public void Keyed_and_indexed_data_stand_side_by_side()
    {
        using var game = new HeadlessHost();
        IDataSetContext item = DataAsset.Make<Item>("item");
        Number gold = new(), iron = new();
        item.SetDataSet(gold, "gold");
        item.SetDataSet(iron, "iron");
        // Storing under a key also writes that key into the data set.
        Assert.Equal(("gold", gold), (gold.Key, item.GetDataSet<Number>("gold")));
        // The item was not prepared, so its installer has added no Number without a key.
        Assert.Equal([gold, iron], DataSetRegistry<Number>.GetAllDataOfContext(item));
        // A missing key throws ArgumentException, whereas a missing data set without a key throws
        // KeyNotFoundException.
        Assert.Throws<ArgumentException>(() => item.GetDataSet<Number>("coal"));

        // The list starts with one element at index 0, so iron is appended at index 1 and index 2
        // lies past the end.
        DataSetArrayRegistry<Number>.AddData(item, [new Number()]);
        DataSetArrayRegistry<Number>.AddDataElement(item, iron);
        Assert.Same(iron, item.GetDataSet<Number>(1));
        Assert.False(item.TryGetDataSet<Number>(2, out _));
    }

    [Fact]
    public void A_written_global_data_set_cannot_be_overridden_by_a_shared_one()
    {
        ExpectError("Not Allowed to override");
        using var game = new HeadlessHost();
        Number owned = new(), shared = new();
        GlobalDataSets.SetDataSet(owned);
        DataSetRegistry<Number>.ShareData(shared);
        Assert.Same(owned, Number.GlobalSingle);

        // Between two shared sets under one key the later one wins, unlike above, where the owned
        // set stays.
        DataSetRegistry<Number>.ShareData(shared, "key");
        DataSetRegistry<Number>.ShareData(owned, "key");
        Assert.Same(owned, Number.GetGlobalKeyed("key"));
        Assert.Same(GlobalDataSets.GetOrAddDataset<Number>(), owned);
    }

    /// <summary>
    /// The parts are joined by dashes. An empty owner becomes "Global", and the type Key with a
    /// null key keeps its dash at the end.
    /// </summary>
    [Theory]
    [InlineData(DataSetInstallType.Single, "A7", null, "A7-Number")]
    [InlineData(DataSetInstallType.Key, "A7", "gold", "A7-Number-gold")]
    [InlineData(DataSetInstallType.Key, "A7", null, "A7-Number-")]
    [InlineData(DataSetInstallType.Single, "", null, "Global-Number")]
    public void Save_keys_name_owner_class_and_key(DataSetInstallType type, string owner, string? key, string expected) =>
        Assert.Equal(expected, DataSet.GetSaveKey(type, typeof(Number), owner, key));
}
