namespace Blastrix;

/// <summary>Shows a number that can change.</summary>
public class EnSetTextFromIntVarState : MonoStateComponent
{
    [Authored] DSVarGetter<int> _variable = new();
    [Authored] Label _textMesh = null!;
    [Authored] string? _prefix;
    [Authored] string? _suffix;

    protected override void OnGetData()
    {
        base.OnGetData();
        _variable.Get(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Show(_variable.Value);
        _variable.onValueChanged += OnValueChanged;
    }

    protected override void OnExit()
    {
        base.OnExit();
        _variable.onValueChanged -= OnValueChanged;
    }

    void OnValueChanged(IDataSetContext? context, int old, int value) => Show(value);

    void Show(int value) => _textMesh.Text = _prefix + value + _suffix;
}
