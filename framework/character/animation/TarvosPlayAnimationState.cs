namespace Norvane;

/// <summary>Plays an animation of the actor until the state exits, with its moments. The layer's weight can follow a curve.</summary>
// The animation raises its first moment immediately.
[ListedAfter(typeof(BaseMomentActionState), typeof(BaseMomentWindowEffectState), typeof(TarvosMomentWindowState),
    typeof(State_WhileWindowMaintainTags), typeof(TarvosWhileWindowLookInputDirection))]
public class TarvosPlayAnimationState : MonoStateComponent
{
    [Authored] int _layer;
    [Authored] bool _animateWeightCurve;
    [Authored] AnimationCurve _weightCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored, Resolved] DSGetter<TarvosAnimPlayDataSet> _animPlayData = new();
    [Authored, Resolved] DSGetter<IAnimPlayerDataSet> _animPlayerData = new();
    [Authored] bool _isSwap;

    AnimationLayer Layer => _animPlayerData.Required.AnimPlayer!.Layer(_layer);

    protected override void OnEnter()
    {
        base.OnEnter();
        var animation = _animPlayData.Required;
        animation.PlayData.PlayOnAnimPlayer(_layer, _animPlayerData.Required.AnimPlayer!, swapBased: true, _isSwap);
        _isSwap = !_isSwap;
        if (_animateWeightCurve)
        {
            UpdateWeight();
            // The last update after an exit must not show the layer again.
            RegisterUpdate(UpdateMode.Update, () => { if (IsRunning) UpdateWeight(); });
            UntilExit(() => Layer.Weight = 0);
        }
        // Last, because the first moment may exit the state.
        UntilExit(animation.EndUpdate);
        animation.BeginUpdate();
    }

    void UpdateWeight() => Layer.Weight = _weightCurve.Evaluate((float)_animPlayData.Required.PlayData.PrimeState!.NormalizedTime);
}
