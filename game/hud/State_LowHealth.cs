namespace Blastrix;

/// <summary>
/// Keeps the unit's health in sight, beside its energy, whenever less than half of it is left. The last of it beats, and reddens the
/// edges of the window.
/// </summary>
public class State_LowHealth : AttributeHandleOwnerState
{
    const float Low = 0.5f, Critical = 0.25f;

    [Authored] SceneObject _gauge;
    [Authored] Progressor _bar;
    [Authored] Label _text;
    [Authored] Image _filling;
    [Authored] Sprite _lowFilling, _criticalFilling;
    /// <summary>Shown for the last of the health only.</summary>
    [Authored] SceneObject _alarm;
    [Authored] Image _edges;
    [Authored] Color _lowEdges, _criticalEdges;
    /// <summary>The bar that gives way to the gauge, and how far.</summary>
    [Authored] RectTransform _neighbor;
    [Authored] float _neighborShift;
    /// <summary>The strip's own health bar. It asks for the strip at every hit, and is sent away while the gauge shows the same.</summary>
    [Authored] Actor _healthBar;
    [Authored] EventField<IActor> _hide = new();

    protected override bool RegisterModificationApplied => false;
    protected override bool RegisterValueChange => true;

    bool IsLow => _attribute.Required.Current < Low * _attribute.Required.CurrentMax;

    protected override void OnEnter()
    {
        base.OnEnter();
        Show(IsLow);
        UntilExit(() => Show(false));
    }

    protected override void OnAttributeChanged(IActor? actor, float oldValue, float newValue) => Show(IsLow);

    void Show(bool isLow)
    {
        if (_gauge.ActiveSelf != isLow)
        {
            _gauge.SetActive(isLow);
            _neighbor.AnchoredPosition += new Vector2(isLow ? _neighborShift : -_neighborShift, 0);
        }
        var health = _attribute.Required;
        _edges.sceneObject.SetActive(isLow && health.Current > 0);
        if (!isLow) return;
        _hide.Raise(Actor, _healthBar);
        var isCritical = health.Current <= Critical * health.CurrentMax;
        _bar.SetValue(health.CurrentPercentage, animated: true);
        _text.Write(health.Current.RoundToInt());
        _filling.Sprite = isCritical ? _criticalFilling : _lowFilling;
        _edges.Color = isCritical ? _criticalEdges : _lowEdges;
        _alarm.SetActive(isCritical);
    }
}
