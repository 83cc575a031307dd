namespace Blastrix;

/// <summary>Base class for states that play one of the actor's animations later. They finish on entry.</summary>
public abstract class TarvosPlayAnimationLaterState : MonoStateComponent
{
    [Authored] int _layer;
    [Authored, Resolved] DSGetter<TarvosAnimPlayDataSet> _animation = new();
    [Authored, Resolved] DSGetter<IAnimPlayerDataSet> _animPlayerData = new();

    protected AnimPlayerPlayData PlayData => _animation.Required.PlayData;
    protected AnimationPlayer Player => _animPlayerData.Required.AnimPlayer!;

    protected override void OnEnter()
    {
        base.OnEnter();
        FinishIfNot();
    }

    protected void Play() => PlayData.PlayOnAnimPlayer(_layer, Player, swapBased: false, isSwap: false);
}

[Toolkit]
public class TarvosPlayAnimationOnExitState : TarvosPlayAnimationLaterState
{
    protected override void OnExit()
    {
        base.OnExit();
        Play();
    }
}

/// <summary>Enables the animation player for the animation, and can disable it again at the end.</summary>
public abstract class TarvosPlayAnimationOnDemandState : TarvosPlayAnimationLaterState
{
    [Authored] bool _disableOnEnd = true;

    protected void EnableAndPlay()
    {
        SetEnabled(true);
        Play();
        if (!_disableOnEnd) return;
        PlayData.onEnd -= OnEnd;
        PlayData.onEnd += OnEnd;
    }

    void OnEnd(AnimPlayerPlayData ended)
    {
        ended.onEnd -= OnEnd;
        SetEnabled(false);
    }

    void SetEnabled(bool isOn)
    {
        Player.enabled = isOn;
        Player.GetComponent<Animator>()?.enabled = isOn;
    }
}

[Toolkit]
public class TarvosPlayAnimationOnEventState : TarvosPlayAnimationOnDemandState
{
    [Authored] EventField _event = new();

    protected override void OnEnter()
    {
        RegisterToEventField(_event, _ => EnableAndPlay());
        base.OnEnter();
    }
}

[Toolkit]
public class TarvosPlayAnimationOnIActorEventState : TarvosPlayAnimationOnDemandState
{
    [Authored] EventField<IActor> _event = new();

    protected override void OnEnter()
    {
        RegisterToEventField(_event, (_, _) => EnableAndPlay());
        base.OnEnter();
    }
}
