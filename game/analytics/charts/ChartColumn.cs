/*
 * Fills a column with a label and a value and lets its bars grow from zero to the given height,
 * replacing what an earlier use of the pooled object left behind.
 */
namespace Blastrix;

/// <summary>A pooled column of a bar chart.</summary>
public class ChartColumn : Component
{
    const float GrowSeconds = 0.5f;

    /// <summary>Resized to the height of the column.</summary>
    [Authored] RectTransform[] _rectTransforms = [];
    [Authored] Label[] _textFields = [];
    [Authored] Progressor[] _valueProgressors = [];
    [Authored] SceneObject[] _specialActivated = [], _normalActivated = [];
    /// <summary>Resized to the height of the whole chart.</summary>
    [Authored] RectTransform _specialMaxLength;
    [Authored] float _specialMaxLengthOffset;

    public void SetColumn(ChartColumnData chartColumnData, float height, float maxHeight, bool isSpecial)
    {
        foreach (var bar in _rectTransforms)
        {
            // A tween from the previous call may still run and would fight the new one over the
            // same size.
            Tweens.Kill(bar);
            bar.SetSize(1, 0);
            Tweens.To(bar, static bar => bar.Size.Y, static (bar, now) => bar.SetSize(1, now), height, GrowSeconds);
        }
        _textFields.Write(chartColumnData.Label);
        foreach (var part in _specialActivated) part.SetActive(isSpecial);
        foreach (var part in _normalActivated) part.SetActive(!isSpecial);
        foreach (var value in _valueProgressors)
        {
            // Starts from 0 without animation, so that the count does not begin at the previous
            // value.
            value.SetValue(0, animated: false);
            value.SetValue(chartColumnData.Value, animated: true);
        }
        _specialMaxLength.SetSize(1, _specialMaxLengthOffset + maxHeight);
    }
}
