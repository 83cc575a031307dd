namespace Blastrix;

/// <summary>Opens its actor's panel for a new level. The next level-up does not wait for it.</summary>
public class State_LevelUpNotification : MonoStateComponent
{
    static readonly Wait _particleDelay = Wait.Seconds(0.475f);

    [Authored] AsyncEventField<PlayerLevelChangedArgs> _onLevelChangedAsync = new();
    [Authored] Label _levelText;
    [Authored] SceneObject _particle;
    [Authored, Resolved] DSGetter<DS_IToggleable> _toggleable = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var panel = _toggleable.Required;
        panel.onClosed += OnClosed;
        UntilExit(() => panel.onClosed -= OnClosed);
        _onLevelChangedAsync.TryRegisterEvent(Actor, OnLevelChanged, "LevelUpNotification");
        UntilExit(() => _onLevelChangedAsync.TryUnregisterEvent(Actor));
    }

    void OnLevelChanged(IEventContext? context, PlayerLevelChangedArgs args)
    {
        _onLevelChangedAsync.FinishOperation();
        _levelText.Write(args.NewLevel + 1);
        StartRoutine(ShowParticle());
        ToggleableRequestProvider.OpenToggleable(Actor.ActorID);
    }

    IEnumerator ShowParticle()
    {
        yield return _particleDelay;
        _particle.SetActive(true);
    }

    void OnClosed(DS_IToggleable panel) => _particle.SetActive(false);
}
