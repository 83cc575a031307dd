namespace Blastrix;

/// <summary>
/// Shows a short text next to a widget when it is clicked, to explain what it is or why it is disabled. If the text only applies in some
/// cases, disable the component and call <see cref="Say"/>.
/// </summary>
public class ClickHint : Component, IPointerClick
{
    const float ShownSeconds = 2.5f, GrowSeconds = 0.2f;

    [Authored] string _text = "";
    /// <summary>The blueprint of the hint; it contains a label.</summary>
    [Authored] SceneObject _bubble;
    /// <summary>Relative to the middle of the widget.</summary>
    [Authored] Vector2 _offset;
    /// <summary>The current hint of all widgets: there is only one at a time.</summary>
    static SceneObject? _shown;

    public string Text { set => _text = value; }

    static ClickHint() => Statics.OnReset(() => _shown = null);

    void IPointerClick.OnPointerClick(PointerEvent pointer) => Say();

    public void Say()
    {
        if (_shown.IsAlive()) Objects.Destroy(_shown);
        _shown = Objects.Clone(_bubble, transform);
        var rect = (RectTransform)_shown.transform;
        (rect.AnchoredPosition, rect.LocalScale) = (_offset, Vector3.Zero);
        _shown.GetComponentInChildren<Label>()!.Text = _text;
        rect.ScaleTo(1, GrowSeconds).Eased(Ease.OutBack);
        Objects.Destroy(_shown, ShownSeconds);
    }
}
