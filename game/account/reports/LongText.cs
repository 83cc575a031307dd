namespace Blastrix;

/// <summary>Shows a text of any length in a scroll list. It only has as many labels as there are lines in the view.</summary>
public class LongText : Component
{
    [Authored] ScrollList _list;
    /// <summary>The template of a line.</summary>
    [Authored] Label _line;
    /// <summary>In characters. Longer lines continue in the next one.</summary>
    [Authored] int _lineLength = 66;
    [Authored] Color _errorColor;
    readonly List<(string Text, bool IsError)> _lines = [];
    readonly List<Label> _labels = [];
    int _first = -1;

    float LineHeight => ((RectTransform)_line.transform).Size.Y;
    float ViewHeight => ((RectTransform)_list.transform).Size.Y;

    public void Show(string text)
    {
        _lines.Clear();
        foreach (var line in text.TrimEnd('\n').Split('\n'))
        {
            var isError = line.Contains("] [Error] ") || line.Contains("] [Exception] ");
            for (var start = 0; start == 0 || start < line.Length; start += _lineLength)
                _lines.Add((line.Substring(start, Math.Min(_lineLength, line.Length - start)), isError));
        }
        _list.Content!.SetSize(1, _lines.Count * LineHeight);
        _list.VerticalPosition = 1;
        _first = -1;
    }

    protected override void WhenLateTicked()
    {
        var hidden = Math.Max(0, _lines.Count * LineHeight - ViewHeight);
        var first = Math.Clamp((int)((1 - _list.VerticalPosition) * hidden / LineHeight), 0, Math.Max(0, _lines.Count - 1));
        if (first == _first) return;
        _first = first;
        for (var needed = (int)(ViewHeight / LineHeight) + 2; _labels.Count < needed;) _labels.Add(Objects.Clone(_line, _list.Content!));
        for (var i = 0; i < _labels.Count; i++)
        {
            var label = _labels[i];
            label.sceneObject.SetActive(first + i < _lines.Count);
            if (first + i >= _lines.Count) continue;
            (label.Text, label.Color) = (_lines[first + i].Text, _lines[first + i].IsError ? _errorColor : _line.Color);
            ((RectTransform)label.transform).AnchoredPosition = new(0, -(first + i) * LineHeight);
        }
    }
}
