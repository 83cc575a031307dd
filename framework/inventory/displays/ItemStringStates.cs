/*
 * Copies a string of the display's item into text components. On entry and whenever the item
 * changes, ItemKeyOwnerBaseState calls Evaluate, which looks up the item's context by key and
 * hands it to Show, where the concrete state reads its string and writes it. The manifests install
 * a label list, a text list or a single text on an actor, in the component types that the states
 * write to.
 */
namespace Norvane;

/// <summary>The base class of states that show a string variable of the display's item, such as its name or description.</summary>
public abstract class ItemStringDisplayState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _inventoryKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        // For a null item Show is not called, so the texts keep the last item's string.
        if (itemKey is not null) Show(_inventoryKeeper.Required[itemKey.Key]);
    }

    protected abstract void Show(IDataSetContext item);
}

[Toolkit]
public class ItemDisplaySetTextState : ItemStringDisplayState
{
    [Authored, Resolved] DSGetter<ListDataSet<Label>> _texts = new();
    [Authored] DSVarGetter<string> _textData = new();

    protected override void Show(IDataSetContext item)
    {
        // The string is read from the item's context, not the display's. The result of Get is used
        // without a null check, so the item must have this variable.
        foreach (var label in _texts.Required.List) label.Text = _textData.Get(item)!.Value;
    }
}

[Toolkit]
public class ItemDisplayStringListState : ItemStringDisplayState
{
    [Authored, Resolved] DSGetter<ListDataSet<TarvosText>> _tarvosTextDataset = new();
    [Authored] DSVarGetter<string> _name = new();

    protected override void Show(IDataSetContext item)
    {
        foreach (var text in _tarvosTextDataset.Required.List) text.Text = _name.Get(item)!.Value;
    }
}

[Toolkit]
public class ItemDisplayStringState : ItemStringDisplayState
{
    [Authored, Resolved] DSVarGetter<TarvosText> _tarvosTextDataset = new();
    [Authored] DSVarGetter<string> _name = new();

    protected override void Show(IDataSetContext item) => _tarvosTextDataset.Value.Text = _name.Get(item)!.Value;
}

[Toolkit]
public class MNF_LabelGUIList : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<ListDataSet<Label>> _texts = new();

    public override void OnInstallManifestData(IActor? actor) => _texts.InstallField(actor);
}

[Toolkit]
public class MNF_TarvosTextList : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<ListDataSet<TarvosText>> _tarvosTextsDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _tarvosTextsDataset.InstallField(actor);
}

[Toolkit]
public class MNF_TarvosTextVariable : MBDataSetManifest
{
    /// <summary>
    /// Holds one text instead of a list, to match the single variable that ItemDisplayStringState
    /// writes to.
    /// </summary>
    [Authored, Inlined] DSInstaller<RefVar<TarvosText>> _tarvosTextDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _tarvosTextDataset.InstallField(actor);
}
