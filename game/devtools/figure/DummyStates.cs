namespace Blastrix;

/// <summary>What a hit does to one part of the dummy.</summary>
public class HitZone
{
    [Authored] float _push = 260;
    [Authored] float _spin = 900;
    [Authored] AudioClip _sound = null!;

    /// <summary>How fast the post leans back, in degrees per second.</summary>
    public float Push => _push;
    /// <summary>How fast it turns if it is hit one unit from its middle, in degrees per second.</summary>
    public float Spin => _spin;
    public AudioClip Sound => _sound;
}

/// <summary>Lets weapons shake the dummy. Each hit costs it some strength, and without any it falls.</summary>
public class State_FeelHits : MonoStateComponent
{
    /// <summary>How far a hit pushes the camera, in units.</summary>
    const float Shake = 0.12f;

    [Authored] SpringPost _post;
    [Authored] AudioSource _audioSource;
    /// <summary>By the tag of the body part.</summary>
    [Authored] Dictionary<string, HitZone> _zones = [];
    /// <summary>Shown where the weapon strikes.</summary>
    [Authored] ParticleSystem _sparks;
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
        var zone = ZoneOf(effect.OtherCollider!);
        _audioSource.PlayOneShot(zone.Sound);

        var place = Actor.transform.Position;
        var push = effect.SourcePoint.WithY(0).DirectionTo(place.WithY(0));
        // In front of the dummy, or it would hide them.
        _sparks.transform.Position = effect.Point - push * 0.3f;
        _sparks.Restart();
        CameraImpulse.Raise(place, push * Shake);
        // The further out it is hit, the more it turns.
        _post.Push(push * zone.Push, Vector3.Cross(effect.Point - place, push).Y * zone.Spin);

        _strength.Required.Current--;
        if (_strength.Required.IsMinimum) _life.Required.ShouldDieTrigger = true;
    }

    HitZone ZoneOf(Collider3D struck) => _zones[struck.GetComponent<CharacterBodyPart>()!.Tags.First()];
}

/// <summary>
/// Lays the dummy down, away from the last hit, or raises it again. Finishes when it is there. Meanwhile, nothing can touch the dummy, or
/// it would push everybody away.
/// </summary>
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
        foreach (var part in _post.GetComponentsInChildren<CharacterBodyPart>())
        {
            part.InsertCollidersOnObject();
            part.DisableColliders();
            UntilExit(part.EnableColliders);
        }
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnUpdate()
    {
        if (MathF.Abs(_post.Angle - _angle) < 5) FinishIfNot();
    }
}

/// <summary>Revives the actor after a moment, with its full strength.</summary>
public class State_ReviveSoon : MonoStateComponent
{
    /// <summary>Seconds.</summary>
    [Authored] float _delay = 1.5f;
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _strength = new();
    [Authored, Resolved] DSGetter<ILivingDataSet> _life = new();
    float _left;

    protected override void OnEnter()
    {
        base.OnEnter();
        _left = _delay;
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _strength.Required.SetCurrentMaximum();
    }

    void OnUpdate()
    {
        // Only once: the trigger must not stay set after the actor has been revived.
        if (_left > 0 && (_left -= Clock.Delta) <= 0) _life.Required.ShouldReviveTrigger = true;
    }
}
