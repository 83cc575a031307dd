namespace Blastrix;

/// <summary>The look of what the arrow keys have selected, such as a card or a cell. Only then, its buttons have a key.</summary>
public class KeySelection : Component
{
    [Authored] SceneObject[] _marks = [];
    [Authored] Button[] _buttons = [];
    /// <summary>The key of each button. The last one is also that of all further buttons.</summary>
    [Authored] Key[] _keys = [];

    public void Show(bool isSelected)
    {
        foreach (var mark in _marks) mark.SetActive(isSelected);
        foreach (var (i, button) in _buttons.Index()) button.Key = isSelected ? _keys[Math.Min(i, _keys.Length - 1)] : Key.None;
    }
}
