namespace Blastrix;

/// <summary>Shows the name of the actor's item.</summary>
[Toolkit]
public class SetItemNameState : ItemStringDisplayState
{
    [Authored, Resolved] DSGetter<BrixTarvosTextDataset> _tarvosTextDataset = new();
    [Authored] DSVarGetter<string> _name = new();

    protected override void Show(IDataSetContext item) => _tarvosTextDataset.Required.TarvosText.Text = _name.Get(item)!.Value;
}

/// <summary>Shows a text of the actor's item in the current language.</summary>
[Toolkit]
public class SetItemLocalizedStringEntryState : ItemStringDisplayState
{
    [Authored, Resolved] DSGetter<BrixTarvosTextDataset> _tarvosTextDataset = new();
    [Authored] DSGetter<DS_LocalizedString> _localizedStringData = new();

    protected override void Show(IDataSetContext item) =>
        _tarvosTextDataset.Required.TarvosText.Text = _localizedStringData.GetDataSet(item)!.LocalizedString;
}
