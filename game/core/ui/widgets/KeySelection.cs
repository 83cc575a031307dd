namespace Blastrix;

/// <summary>The look of what the arrow keys have selected, such as a card or a cell. Only then, its buttons have a key.</summary>
public class KeySelection : Component
{
    [Authored] SceneObject[] _marks = [];
    [Authored] Button[] _buttons = [];
    [Authored] Key _key;

    public void Show(bool isSelected)
    {
        foreach (var mark in _marks) mark.SetActive(isSelected);
        foreach (var button in _buttons) button.Key = isSelected ? _key : Key.None;
    }
}
