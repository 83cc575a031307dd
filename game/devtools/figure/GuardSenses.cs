namespace Blastrix;

/// <summary>The actors that a guard knows of.</summary>
public class MNF_GuardKnowledge : MBDataSetManifest
{
    [Authored] DSInstaller<ListDataSet<IActor>> _quests = new();
    [Authored] DSInstaller<ListDataSet<IActor>> _hostiles = new();
    [Authored] DSInstaller<TarvosProximityDetectionDataSet> _heard = new();
    /// <summary>The one that concerns it now.</summary>
    [Authored] DSInstaller<RefVar<IActor>> _concern = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _quests.InstallField(actor);
        _hostiles.InstallField(actor);
        _heard.InstallField(actor);
        _concern.InstallField(actor);
    }
}

/// <summary>
/// Notices intruders that a guard sees, hears or feels, and dummies that lie on the ground. Each becomes a tag, by which the guard chooses
/// its job.
/// </summary>
public class State_GuardSenses : MonoStateComponent
{
    [Authored] LineOfSightCaster _sight;
    [Authored] GenericKey _intruderTag;
    [Authored] GenericKey _fallenDummyTag;
    /// <summary>For how many seconds it remembers an intruder.</summary>
    [Authored] float _memory = 1.5f;
    [Authored] ReturnEventField<IActor, bool> _canDetectQuest = new();
    [Authored] ReturnEventField<IActor, bool> _canDetectHostile = new();
    [Authored] EventField<InteractionArgs> _onWeaponHit = new();
    [Authored, Resolved] DSGetter<ListDataSet<IActor>> _quests = new();
    [Authored, Resolved] DSGetter<ListDataSet<IActor>> _hostiles = new();
    [Authored, Resolved] DSGetter<TarvosProximityDetectionDataSet> _heard = new();
    [Authored, Resolved] DSVarGetter<IActor?> _concern = new();
    float _alarm;

    protected override void OnEnter()
    {
        base.OnEnter();
        _alarm = 0;
        _canDetectQuest.Register(Actor, CanFall);
        _canDetectHostile.Register(Actor, CanWalk);
        RegisterToEventField(_onWeaponHit, OnWeaponHit);
        _sight.OnRaycastHitColliders = OnSeen;
        UntilExit(() =>
        {
            _canDetectQuest.Unregister(Actor, CanFall);
            _canDetectHostile.Unregister(Actor, CanWalk);
            _sight.OnRaycastHitColliders = null;
        });
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    static bool CanFall(IActor actor) => actor.TryGetDataSet<ILivingDataSet>(out _);
    static bool CanWalk(IActor actor) => actor.TryGetDataSet<MovementDataSet>(out _);

    void OnWeaponHit(EventArgs args, InteractionArgs hit)
    {
        if (hit.Target == Actor) Notice(hit.Source!);
    }

    void OnSeen(List<Collider3D> colliders)
    {
        foreach (var collider in colliders)
            if (collider.GetFinalPointedColliderOwner(out var owner, out _) && _hostiles.Required.Contains(owner)) Notice(owner);
    }

    void Notice(IActor intruder)
    {
        _alarm = _memory;
        _concern.Value = intruder;
    }

    void OnUpdate()
    {
        _alarm -= Clock.Delta;
        foreach (var near in _heard.Required.DetectedMainList)
            if (_hostiles.Required.Contains(near)) Notice(near);
        var fallen = FallenDummy();
        if (fallen is not null) _concern.Value = fallen;
        var tags = (ITagOwner)Actor;
        tags.ModifyFlagTag(_fallenDummyTag.ID, fallen is not null);
        tags.ModifyFlagTag(_intruderTag.ID, _alarm > 0);
    }

    IActor? FallenDummy()
    {
        foreach (var dummy in _quests.Required.List)
            if (dummy.IsAlive() && dummy.GetDataSet<ILivingDataSet>().IsDead) return dummy;
        return null;
    }
}
