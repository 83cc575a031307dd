/*
 * Follows a shared list of living bosses and binds one health bar to its first entry. Activate
 * subscribes to that boss's health, asks the in-game panel to minimize, opens the bar and fills
 * it; Deactivate takes this back when the list is empty. _activeBossActor and the boss that
 * _health was last resolved on must stay in step, because ForgetBoss unsubscribes through _health.
 * The unit's own health only moves the bar and, at 0, ends the minimize request.
 */
namespace Blastrix;

/// <summary>
/// Shows the name and health of the first living boss, points at it while it is off screen, and minimizes the rest of the HUD.
/// </summary>
public class Actor_BossHealthBar : QAToggleableActor
{
    const InGamePanelMinimizeRequestPreset Preset = InGamePanelMinimizeRequestPreset.BossFight;

    [Authored] DSGetter<DS_InGamePanel> _ingamePanel = new();
    /// <summary>Resolved on the boss.</summary>
    [Authored] DSGetter<INumericAttribute> _health = new();
    [Authored] DSGetter<INumericAttribute> _blastrixHealth = new();
    [Authored] Label[] _bossNameTexts = [];
    [Authored] Progressor[] _healthBars = [];
    /// <summary>Its children are the left arrow and the right one.</summary>
    [Authored] Transform _bossIndicatorsParent;
    [Authored] GenericKey _aliveBossKey;
    [Authored] float _playerAliveYPosition, _playerDeadYPosition;

    UniqueActorListDataSet _aliveBossList = null!;
    IActor? _activeBossActor;
    INumericAttribute _playerHealth = null!;

    public bool IsActive => _activeBossActor is not null;

    protected override void OnBegin()
    {
        base.OnBegin();
        _ingamePanel.GetDataSet(this);
        _playerHealth = _blastrixHealth.GetDataSet(this)!;
        _aliveBossList = ActorUtility.GetOrCreateActorGroupList(_aliveBossKey.ID);
        ShowArrows(left: false, right: false);
        if (_aliveBossList.Count > 0) Activate();
        // The boss may have disappeared while the bar was stopped, for example during a dialogue.
        else Deactivate();
        _playerHealth.onCurrentChanged += OnPlayerHealthChanged;
        _aliveBossList.onChanged += OnBossesChanged;
    }

    protected override void OnStop()
    {
        base.OnStop();
        ForgetBoss();
        _playerHealth.onCurrentChanged -= OnPlayerHealthChanged;
        _aliveBossList.onChanged -= OnBossesChanged;
    }

    protected override void WhenLateTicked()
    {
        if (!_activeBossActor.IsAlive() || Camera.Main is not { } camera) return;
        // Viewport x runs from 0 at the left edge to 1 at the right: -0.2 shows the left arrow,
        // 1.3 the right one, 0.5 neither. Height is not looked at, so a boss straight above the
        // view gets no arrow.
        var x = camera.WorldToViewportPoint(_activeBossActor.MovementTransform.Position).X;
        ShowArrows(left: x < 0, right: x > 1);
    }

    void OnBossesChanged(UniqueActorListDataSet bosses)
    {
        // A count of 1 can mean that the first boss has come or that one of two has gone. In the
        // second case, the entry at index 0 may be another boss, so Activate runs again.
        if (bosses.Count == 1) Activate();
        else if (bosses.Count == 0) Deactivate();
    }

    void Activate()
    {
        // Must come before _health is resolved anew, or the handler would stay on the previous
        // boss.
        ForgetBoss();
        _activeBossActor = _aliveBossList[0];
        var health = _health.GetDataSet(_activeBossActor)!;
        health.onCurrentChanged += OnBossHealthChanged;
        _ingamePanel.Required.RegisterToMinimizeRequest(Preset, this);
        _toggleableData.OpenIfNot(default);
        // No event has come yet for this boss, so the bar is filled by hand.
        OnBossHealthChanged(_activeBossActor, 0, health.Current);
        foreach (var label in _bossNameTexts) label.Text = _activeBossActor.ActorID;
        Place(_playerHealth.Current > 0);
    }

    void Deactivate()
    {
        _ingamePanel.Required.UnRegisterFromMinimizeRequest(Preset, this);
        _toggleableData.CloseIfNot(default);
        ForgetBoss();
        ShowArrows(left: false, right: false);
    }

    void ForgetBoss()
    {
        // Before the first boss, _health has not been resolved, hence the check.
        if (IsActive) _health.Required.onCurrentChanged -= OnBossHealthChanged;
        _activeBossActor = null;
    }

    void OnBossHealthChanged(IActor? boss, float old, float health)
    {
        foreach (var bar in _healthBars) bar.SetValue(health / _health.Required.CurrentMax, animated: true);
    }

    void OnPlayerHealthChanged(IActor? unit, float old, float health)
    {
        if (!IsActive) return;
        if (health <= 0) _ingamePanel.Required.UnRegisterFromMinimizeRequest(Preset, this);
        Place(health > 0);
    }

    void Place(bool isPlayerAlive)
    {
        var rect = (RectTransform)transform;
        rect.AnchoredPosition = rect.AnchoredPosition with { Y = isPlayerAlive ? _playerAliveYPosition : _playerDeadYPosition };
    }

    void ShowArrows(bool left, bool right)
    {
        _bossIndicatorsParent.GetChild(0).sceneObject.SetActive(left);
        _bossIndicatorsParent.GetChild(1).sceneObject.SetActive(right);
    }
}
