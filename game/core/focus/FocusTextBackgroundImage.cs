namespace Blastrix;

/// <summary>Resizes a background to fit the text of a caption.</summary>
public class FocusTextBackgroundImage : Component
{
    [Authored] Label _focusText;
    [Authored] Vector2 _sizeOffset;

    protected override void WhenLateTicked()
    {
        transform.Position = _focusText.transform.TransformPoint(_focusText.TextCenter.XYZ());
        ((RectTransform)transform).SizeDelta = _focusText.TextSize + _sizeOffset;
    }
}
