/*
 * Changes an attribute of actors in a trigger area by sending requests to their modification
 * handlers. Both areas treat actors already inside at the start like those that enter later, and
 * skip actors without a handler. The boost area keeps each request with its handler, to undo it on
 * exit or stop. The other area sends permanent requests, so it has nothing to undo and just tracks
 * whether it is armed.
 */
namespace Blastrix;

/// <summary>Boosts an attribute of every actor inside it, and removes the boost when the actor leaves.</summary>
public class Actor_AttributeBoostArea : StatelessActor
{
    [Authored] DSGetter<IAttributeModificationHandler> _attributeGetter = new();
    [Authored] TriggerArea2D _triggerArea;
    [Authored] float _modification;
    /// <summary>
    /// Holds one entry per boosted actor. The handler is stored because each TryGetDataSet points
    /// _attributeGetter at another actor, and the args because a factor is found again by its
    /// instance.
    /// </summary>
    readonly Dictionary<IActor, (IAttributeModificationHandler Handler, AttributeModificationArgs Args)> _modificationArgs = [];

    protected override void OnBegin()
    {
        base.OnBegin();
        foreach (var (collider, actor) in _triggerArea.TriggeredActors.ToArray()) OnTriggerEntered(collider, actor);
        _triggerArea.onTriggerEnterEvent += OnTriggerEntered;
        _triggerArea.onTriggerExitEvent += OnTriggerExited;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _triggerArea.onTriggerEnterEvent -= OnTriggerEntered;
        _triggerArea.onTriggerExitEvent -= OnTriggerExited;
        // Loops over a copy of the keys, since TakeBack removes entries on the way.
        foreach (var actor in _modificationArgs.Keys.ToArray()) TakeBack(actor);
    }

    void OnTriggerEntered(Collider collider, IActor? actor)
    {
        // An actor with several colliders can enter more than once; the ContainsKey check keeps it
        // from being boosted twice.
        if (actor is null || _modificationArgs.ContainsKey(actor) || !_attributeGetter.TryGetDataSet(actor)) return;
        var boost = new AttributeModificationArgs(_modification, this, this, this, isFactor: true, maxValueIncreasingFactor: true);
        _modificationArgs[actor] = (_attributeGetter.Required, boost);
        _attributeGetter.Required.RequestHandle(boost);
    }

    void OnTriggerExited(Collider collider, IActor? actor)
    {
        if (actor is not null) TakeBack(actor);
    }

    void TakeBack(IActor actor)
    {
        if (_modificationArgs.Remove(actor, out var boost)) boost.Handler.RequestRemove(boost.Args);
    }
}

/// <summary>Heals or damages every actor that enters it, by changing an attribute permanently.</summary>
public class Actor_AttributeModificationArea : StatelessActor
{
    [Authored] DSGetter<IAttributeModificationHandler> _attributeGetter = new();
    /// <summary>Played at the position of the actor that was changed.</summary>
    [Authored] ParticleSystem? _modificationEffect;
    [Authored] TriggerArea2D _triggerArea;
    [Authored] float _modification;
    /// <summary>If true, it works for one actor only, until it begins again.</summary>
    [Authored] bool _once;
    [Authored] SceneObject? _modificationAreaActive;
    [Authored] ParticleSystem? _modificationAreaActiveParticle;
    bool _isArmed;

    protected override void OnBegin()
    {
        base.OnBegin();
        // Must come before the loop below, because OnTriggerEntered ignores actors while the area
        // is not armed.
        SetArmed(true);
        _triggerArea.onTriggerEnterEvent += OnTriggerEntered;
        foreach (var (collider, actor) in _triggerArea.TriggeredActors.ToArray()) OnTriggerEntered(collider, actor);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _triggerArea.onTriggerEnterEvent -= OnTriggerEntered;
    }

    void OnTriggerEntered(Collider collider, IActor? actor)
    {
        if (!_isArmed || actor is null || !_attributeGetter.TryGetDataSet(actor)) return;
        // Comes after the handler check, so actors without one don't use the area up, and before
        // the request, so a trigger event raised during it finds the area disarmed.
        if (_once) SetArmed(false);
        _attributeGetter.Required.RequestHandle(new(_modification, this, this, this));
        if (_modificationEffect is null) return;
        _modificationEffect.transform.Position = actor.MovementTransform.Position;
        _modificationEffect.Play();
    }

    void SetArmed(bool armed)
    {
        _isArmed = armed;
        _modificationAreaActive?.SetActive(armed);
        if (armed) _modificationAreaActiveParticle?.Play();
        else _modificationAreaActiveParticle?.Stop();
    }
}
