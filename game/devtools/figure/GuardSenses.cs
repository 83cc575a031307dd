namespace Blastrix;

/// <summary>The actors that a guard knows of.</summary>
public class MNF_GuardKnowledge : MBDataSetManifest
{
    [Authored] DSInstaller<ListDataSet<IActor>> _quests = new();
    [Authored] DSInstaller<ListDataSet<IActor>> _hostiles = new();
    [Authored] DSInstaller<TarvosProximityDetectionDataSet> _heard = new();
    /// <summary>The one that concerns it now.</summary>
    [Authored] DSInstaller<RefVar<IActor>> _concern = new();
    /// <summary>The blueprint of what it thinks with now.</summary>
    [Authored] DSInstaller<RefVar<SceneObject>> _mind = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _quests.InstallField(actor);
        _hostiles.InstallField(actor);
        _heard.InstallField(actor);
        _concern.InstallField(actor);
        _mind.InstallField(actor);
    }
}

/// <summary>
/// Notices intruders that a guard sees, hears right beside it, or is hit by. Each becomes a tag, by which the guard chooses what to do. It
/// loses interest some time after it has noticed one for the last time.
/// </summary>
public class State_GuardSenses : MonoStateComponent
{
    /// <summary>In seconds: for how long it notices what it has just seen, and is shocked by a hit.</summary>
    const float Memory = 0.4f, Shock = 0.7f;

    [Authored] LineOfSightCaster _sight;
    [Authored] GenericKey _intruderTag;
    [Authored] GenericKey _shockedTag;
    [Authored] ReturnEventField<IActor, bool> _canDetectHostile = new();
    [Authored] EventField<InteractionArgs> _onWeaponHit = new();
    [Authored, Resolved] DSGetter<ListDataSet<IActor>> _hostiles = new();
    [Authored, Resolved] DSGetter<TarvosProximityDetectionDataSet> _heard = new();
    [Authored, Resolved] DSGetter<PositionalHittableObjectData> _hits = new();
    [Authored, Resolved] DSVarGetter<IActor?> _concern = new();
    /// <summary>For how many seconds it will still look for an intruder.</summary>
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _interest = new();
    float _notice, _shock;

    protected override void OnEnter()
    {
        base.OnEnter();
        _notice = _shock = 0;
        _canDetectHostile.Register(Actor, CanIntrude);
        RegisterToEventField(_onWeaponHit, OnWeaponHit);
        _sight.OnRaycastHitColliders = OnSeen;
        UntilExit(() =>
        {
            _canDetectHostile.Unregister(Actor, CanIntrude);
            _sight.OnRaycastHitColliders = null;
        });
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    bool CanIntrude(IActor actor) => actor != Actor && actor.TryGetDataSet<MovementDataSet>(out _);

    void OnWeaponHit(EventArgs args, InteractionArgs hit)
    {
        if (hit.Target != Actor) return;
        _hits.Required.LatestHitData = hit.PositionalEffectData;
        _shock = Shock;
        Notice(hit.Source!);
    }

    void OnSeen(List<Collider3D> colliders)
    {
        foreach (var collider in colliders)
            if (collider.GetFinalPointedColliderOwner(out var owner, out _) && _hostiles.Required.Contains(owner)) Notice(owner);
    }

    void Notice(IActor intruder)
    {
        _notice = Memory;
        _concern.Value = intruder;
        _interest.Required.SetCurrentMaximum();
    }

    void OnUpdate()
    {
        _notice -= Clock.Delta;
        _shock -= Clock.Delta;
        _interest.Required.Current -= Clock.Delta;
        foreach (var near in _heard.Required.DetectedMainList)
            if (_hostiles.Required.Contains(near)) Notice(near);
        var tags = (ITagOwner)Actor;
        tags.ModifyFlagTag(_intruderTag.ID, _notice > 0);
        tags.ModifyFlagTag(_shockedTag.ID, _shock > 0);
    }
}
