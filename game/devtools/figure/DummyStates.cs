namespace Blastrix;

/// <summary>Lets weapons shake the dummy. Each hit costs it some strength, and without any it falls.</summary>
public class State_FeelHits : MonoStateComponent
{
    /// <summary>Degrees per second.</summary>
    const float Push = 260, Spin = 900;

    [Authored] SpringPost _post;
    [Authored] AudioSource _audioSource;
    [Authored] AudioClip _sound;
    [Authored] EventField<InteractionArgs> _onWeaponHit = new();
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _strength = new();
    [Authored, Resolved] DSGetter<PositionalHittableObjectData> _hits = new();
    [Authored, Resolved] DSGetter<ILivingDataSet> _life = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_onWeaponHit, OnWeaponHit);
    }

    void OnWeaponHit(EventArgs args, InteractionArgs hit)
    {
        if (hit.Target != Actor) return;
        var effect = hit.PositionalEffectData;
        _hits.Required.LatestHitData = effect;
        _audioSource.PlayOneShot(_sound);

        var place = Actor.transform.Position;
        var push = effect.SourcePoint.WithY(0).DirectionTo(place.WithY(0));
        // The further out it is hit, the more it turns.
        _post.Push(push * Push, Vector3.Cross(effect.Point - place, push).Y * Spin);

        _strength.Required.Current--;
        if (_strength.Required.IsMinimum) _life.Required.ShouldDieTrigger = true;
    }
}

/// <summary>Lays the dummy down, away from the last hit, or raises it again. Finishes when it is there.</summary>
public class State_LeanPost : MonoStateComponent
{
    [Authored] SpringPost _post;
    /// <summary>In degrees from upright.</summary>
    [Authored] float _angle;
    [Authored] AudioSource _audioSource;
    [Authored] AudioClip _sound;
    [Authored, Resolved] DSGetter<PositionalHittableObjectData> _hits = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _post.Rest = _hits.Required.LatestHitData.SourcePoint.WithY(0).DirectionTo(Actor.transform.Position.WithY(0)) * _angle;
        _audioSource.PlayOneShot(_sound);
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnUpdate()
    {
        if (MathF.Abs(_post.Angle - _angle) < 5) FinishIfNot();
    }
}

/// <summary>Lies still until somebody helps, or gets up alone after a while. Either way, it has regained its strength.</summary>
public class State_WaitForHelp : MonoStateComponent
{
    /// <summary>Seconds.</summary>
    [Authored] float _patience = 10;
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _strength = new();
    [Authored, Resolved] DSGetter<ILivingDataSet> _life = new();
    float _left;

    protected override void OnEnter()
    {
        base.OnEnter();
        _left = _patience;
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _strength.Required.SetCurrentMaximum();
    }

    void OnUpdate()
    {
        if ((_left -= Clock.Delta) <= 0) _life.Required.ShouldReviveTrigger = true;
    }
}
