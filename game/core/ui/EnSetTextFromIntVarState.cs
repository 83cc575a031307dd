/*
 * Writes prefix, number and suffix into a label on entry and again at each change event until the
 * state exits.
 */
namespace Blastrix;

/// <summary>Shows the value of a variable and updates it when it changes.</summary>
[Toolkit]
public class EnSetTextFromIntVarState : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<int> _variable = new();
    [Authored] Label _textMesh;
    [Authored] string? _prefix;
    [Authored] string? _suffix;

    protected override void OnEnter()
    {
        base.OnEnter();
        Show(_variable.Value);
        _variable.onValueChanged += OnValueChanged;
        // Undoes the subscription above, so that an exited state no longer writes to the label.
        UntilExit(() => _variable.onValueChanged -= OnValueChanged);
    }

    void OnValueChanged(IDataSetContext? context, int old, int value) => Show(value);

    /// <summary>
    /// A null prefix or suffix adds nothing to the text.
    /// </summary>
    void Show(int value) => _textMesh.Text = _prefix + value + _suffix;
}
