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
/// Notices intruders that a guard sees, hears or feels, and dummies that lie on the ground. Each becomes a tag, by which the guard chooses
/// its mind. After some time, an intruder without loot bores it.
/// </summary>
public class State_GuardSenses : MonoStateComponent
{
    /// <summary>In seconds: for how long it notices what it has just seen, is shocked by a hit, and ignores intruders that bore it.</summary>
    const float Memory = 0.4f, Shock = 0.7f, Boredom = 6;

    [Authored] LineOfSightCaster _sight;
    [Authored] SightCone _cone;
    [Authored] GenericKey _intruderTag;
    [Authored] GenericKey _shockedTag;
    [Authored] GenericKey _fallenDummyTag;
    /// <summary>Dummies that lie on the ground have this tag.</summary>
    [Authored] GenericKey _helplessTag;
    /// <summary>Actors with this tag are heard from afar.</summary>
    [Authored] GenericKey _loudTag;
    /// <summary>Actors with this tag carry loot.</summary>
    [Authored] GenericKey _lootTag;
    [Authored] ReturnEventField<IActor, bool> _canDetectQuest = new();
    [Authored] ReturnEventField<IActor, bool> _canDetectHostile = new();
    [Authored] EventField<InteractionArgs> _onWeaponHit = new();
    [Authored, Resolved] DSGetter<ListDataSet<IActor>> _quests = new();
    [Authored, Resolved] DSGetter<ListDataSet<IActor>> _hostiles = new();
    [Authored, Resolved] DSGetter<TarvosProximityDetectionDataSet> _heard = new();
    [Authored, Resolved] DSGetter<PositionalHittableObjectData> _hits = new();
    [Authored, Resolved] DSVarGetter<IActor?> _concern = new();
    /// <summary>For how many seconds it will still care about an intruder.</summary>
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _interest = new();
    float _notice, _shock, _boredom;

    protected override void OnEnter()
    {
        base.OnEnter();
        _notice = _shock = _boredom = 0;
        _canDetectQuest.Register(Actor, CanFall);
        _canDetectHostile.Register(Actor, CanIntrude);
        RegisterToEventField(_onWeaponHit, OnWeaponHit);
        _sight.OnRaycastHitColliders = OnSeen;
        UntilExit(() =>
        {
            _canDetectQuest.Unregister(Actor, CanFall);
            _canDetectHostile.Unregister(Actor, CanIntrude);
            _sight.OnRaycastHitColliders = null;
        });
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    bool CanFall(IActor actor) => actor.TryGetDataSet<ILivingDataSet>(out _);
    bool CanIntrude(IActor actor) => actor != Actor && actor.TryGetDataSet<MovementDataSet>(out _);

    void OnWeaponHit(EventArgs args, InteractionArgs hit)
    {
        if (hit.Target != Actor) return;
        _hits.Required.LatestHitData = hit.PositionalEffectData;
        (_shock, _boredom) = (Shock, 0);
        _interest.Required.SetCurrentMaximum();
        Notice(hit.Source!);
    }

    void OnSeen(List<Collider3D> colliders)
    {
        foreach (var collider in colliders)
            if (collider.GetFinalPointedColliderOwner(out var owner, out _) && _hostiles.Required.Contains(owner)) Notice(owner);
    }

    void Notice(IActor intruder)
    {
        if (_boredom > 0) return;
        _notice = Memory;
        Care(intruder);
    }

    void Care(IActor intruder)
    {
        if (_boredom > 0) return;
        _concern.Value = intruder;
        if (_interest.Required.IsMinimum) _interest.Required.SetCurrentMaximum();
    }

    void OnUpdate()
    {
        _notice -= Clock.Delta;
        _shock -= Clock.Delta;
        _boredom -= Clock.Delta;
        foreach (var hostile in _hostiles.Required.List)
            if (hostile.IsAlive() && hostile.ContainsTag(_lootTag.ID)) MindLoot();
        foreach (var near in _heard.Required.DetectedMainList)
            if (_hostiles.Required.Contains(near)) Notice(near);
        foreach (var hostile in _hostiles.Required.List)
            if (hostile.IsAlive() && hostile.ContainsTag(_loudTag.ID)) Care(hostile);
        LoseInterest();
        _cone.IsResting = _boredom > 0;

        var fallen = FallenDummy();
        if (fallen is not null) _concern.Value = fallen;
        var tags = (ITagOwner)Actor;
        tags.ModifyFlagTag(_fallenDummyTag.ID, fallen is not null);
        tags.ModifyFlagTag(_intruderTag.ID, _notice > 0);
        tags.ModifyFlagTag(_shockedTag.ID, _shock > 0);
    }

    /// <summary>Loot never bores it.</summary>
    void MindLoot()
    {
        _boredom = 0;
        if (_notice > 0) _interest.Required.SetCurrentMaximum();
    }

    void LoseInterest()
    {
        var interest = _interest.Required;
        if (interest.IsMinimum) return;
        interest.Current -= Clock.Delta;
        if (interest.IsMinimum) (_notice, _boredom) = (0, Boredom);
    }

    IActor? FallenDummy()
    {
        foreach (var dummy in _quests.Required.List)
            if (dummy.IsAlive() && dummy.ContainsTag(_helplessTag.ID)) return dummy;
        return null;
    }
}
