namespace Blastrix;

/// <summary>
/// Shows the unit's health beside its energy while it is below half, and during the fight against a boss. When it is very low, the gauge
/// pulses and the edges of the window turn red.
/// </summary>
[ListedAfter(typeof(State_InGameUpperDisplays))] // which must request its bars first
public class State_LowHealth : AttributeHandleOwnerState
{
    const float Low = 0.5f, Critical = 0.25f;

    [Authored] SceneObject _gauge;
    [Authored] Progressor _bar;
    [Authored] Label _text;
    [Authored] Image _filling;
    [Authored] Sprite _goodFilling, _lowFilling, _criticalFilling;
    /// <summary>Only visible while health is very low.</summary>
    [Authored] SceneObject _alarm;
    [Authored] Image _edges;
    [Authored] Color _lowEdges, _criticalEdges;
    /// <summary>The bar that moves aside for the gauge, and by how much.</summary>
    [Authored] RectTransform _neighbor;
    [Authored] float _neighborShift;
    /// <summary>The health bar at the top of the HUD. It opens at every hit, and is closed while the gauge shows the same.</summary>
    [Authored] Actor _healthBar;
    [Authored] EventField<IActor> _hide = new();
    [Authored] GenericKey _aliveBossKey;

    protected override bool RegisterModificationApplied => false;
    protected override bool RegisterValueChange => true;

    bool IsLow => _attribute.Required.Current < Low * _attribute.Required.CurrentMax;

    protected override void OnEnter()
    {
        base.OnEnter();
        var bosses = ActorUtility.GetOrCreateActorGroupList(_aliveBossKey.ID);
        bosses.onChanged += OnBossesChanged;
        Refresh();
        UntilExit(() =>
        {
            bosses.onChanged -= OnBossesChanged;
            _edges.sceneObject.SetActive(false);
            ShowGauge(false);
        });

        void OnBossesChanged(UniqueActorListDataSet _) => Refresh();
    }

    protected override void OnAttributeChanged(IActor? actor, float oldValue, float newValue) => Refresh();

    void Refresh()
    {
        var (health, isLow) = (_attribute.Required, IsLow);
        var isShown = isLow || ActorUtility.GetOrCreateActorGroupList(_aliveBossKey.ID).Count > 0;
        ShowGauge(isShown);
        _edges.sceneObject.SetActive(isLow && health.Current > 0);
        if (!isShown) return;
        _hide.Raise(Actor, _healthBar);
        var isCritical = health.Current <= Critical * health.CurrentMax;
        _bar.SetValue(health.CurrentPercentage, animated: true);
        _text.Write(health.Current.RoundToInt());
        _filling.Sprite = isCritical ? _criticalFilling : isLow ? _lowFilling : _goodFilling;
        _edges.Color = isCritical ? _criticalEdges : _lowEdges;
        _alarm.SetActive(isCritical);
    }

    void ShowGauge(bool isShown)
    {
        if (_gauge.ActiveSelf == isShown) return;
        _gauge.SetActive(isShown);
        _neighbor.AnchoredPosition += new Vector2(isShown ? _neighborShift : -_neighborShift, 0);
    }
}
