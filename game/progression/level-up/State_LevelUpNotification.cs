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
        StartRoutine(Announce(args.NewLevel + 1));
    }

    IEnumerator Announce(int level)
    {
        // While a panel covers the run, wait. After the run, the base shows the new level.
        while (BrixGameStateProvider.IsPlayerReleased && PlayArea.IsCovered)
        {
            yield return Wait.Frame;
            if (!BrixGameStateProvider.IsPlayerReleased) yield break;
        }
        _levelText.Write(level);
        ToggleableRequestProvider.OpenToggleable(Actor.ActorID);
        yield return _particleDelay;
        _particle.SetActive(true);
    }

    void OnClosed(DS_IToggleable panel) => _particle.SetActive(false);
}
