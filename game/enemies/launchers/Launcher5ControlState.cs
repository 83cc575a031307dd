/*
 * Drives the arcs through a cycle of hold, ready and release. OnInputDown marks the hold and
 * raises the start event, but only the model's ready event starts MainRoutine, which relinks
 * targets and charges ammunition each frame. Release undoes all this when the input ends, the
 * state exits or the ammunition runs out. _targetEffectDic maps each target to its arc; Spawn adds
 * the entries and Unlink removes them.
 */
namespace Blastrix;

/// <summary>
/// The electric launcher: while the input is held, it keeps an arc on every target in reach and uses ammunition for each.
/// </summary>
public class Launcher5ControlState : LauncherBaseState
{
    [Authored, Resolved] DSGetter<LauncherModelInstanceDataset> _modelDataset = new();
    [Authored, Resolved] DSGetter<BrixTimelineDataset> _soundTimeline = new();
    [Authored] EventField _inputDownEvent = new();
    [Authored] EventField _inputUpEvent = new();
    [Authored] EventField _startShootingEvent = new();
    [Authored] EventField _stopShootingEvent = new();
    [Authored] EventField _modelReadyEvent = new();
    [Authored("layers")] LayerMask _contactFilter = Layers.Everything;
    [Authored] InteractionFilter _interactionFilter = new();
    /// <summary>The ammunition that each arc uses per 1/60 second.</summary>
    [Authored] float _ammoUsage;
    readonly Collider[] _colliders = new Collider[30];
    readonly Dictionary<IActor, IActor> _targetEffectDic = [];
    readonly List<IActor> _leaving = [];
    Routine? _mainRoutine;
    bool _isHeld;

    public Collider OverlapCollider => Model.OverlapCollider;

    LauncherModel5Dataset Model => _modelDataset.Required.LauncherModelInstance!.GetDataSet<LauncherModel5Dataset>();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_inputDownEvent, OnInputDown);
        RegisterToEventField(_inputUpEvent, OnInputUp);
        RegisterToEventField(_modelReadyEvent, OnModelReadyToShoot);
        UntilExit(Release);
    }

    void OnInputDown(EventArgs args)
    {
        if (Launcher.AmmoCount <= 0) return;
        _isHeld = true;
        _startShootingEvent.Raise(Actor);
        _soundTimeline.Required.Play();
    }

    void OnModelReadyToShoot(EventArgs args)
    {
        if (_isHeld) this.StartCleanRoutine(MainRoutine(), ref _mainRoutine);
    }

    void OnInputUp(EventArgs args) => Release();

    protected virtual IEnumerator MainRoutine()
    {
        for (var usage = 0f; Launcher.AmmoCount > 0;)
        {
            LinkTargetsInReach();
            usage += _ammoUsage * _targetEffectDic.Count * Clock.Delta * 60;
            // Ammunition is spent in whole units, so the fraction carries over between frames. At
            // 60 frames a second, an _ammoUsage of 0.02 with 3 arcs adds 0.06 a frame; the 17th
            // frame reaches 1.02, spends 1 and keeps 0.02.
            if (usage > 1)
            {
                var used = (int)usage;
                Launcher.AmmoCount = Math.Max(0, Launcher.AmmoCount - used);
                usage -= used;
            }
            yield return Wait.Frame;
        }
        Release();
    }

    void LinkTargetsInReach()
    {
        _leaving.Clear();
        // Starts with every linked target and strikes off those found again, so the rest have
        // left. With A and B linked and B, B, C found, C gets an arc and A loses its own; the
        // repeated B, from a second collider, changes nothing.
        _leaving.AddRange(_targetEffectDic.Keys);
        var count = Physics.OverlapCollider(OverlapCollider, new(_contactFilter, WithTriggers: true), _colliders);
        foreach (var collider in _colliders.AsSpan(0, count))
        {
            // A target that has stopped is skipped even when in reach, so it stays in _leaving and
            // its arc ends.
            if (!_interactionFilter.ApplyFilter(collider.TouchedObject(), out var target) || target is not { IsRunning: true }) continue;
            if (_targetEffectDic.ContainsKey(target)) _leaving.Remove(target);
            else Spawn(target);
        }
        foreach (var target in _leaving) Unlink(target);
    }

    void Spawn(IActor target)
    {
        var orb = Model.Orb.transform;
        var arc = TakeMissile(orb.Position, Quaternion.Identity, Actor);
        var beam = arc.GetDataSet<Missile5Dataset>();
        (beam.Origin, beam.Target) = (orb, target);
        // Recorded and subscribed before the arc begins, so that one which stops at once is still
        // unlinked.
        _targetEffectDic[target] = arc;
        arc.onActorStop += OnActorStop;
        arc.BeginIfNot();
    }

    void OnActorStop(IActor arc) => Unlink(arc.GetDataSet<Missile5Dataset>().Target!);

    void Unlink(IActor target)
    {
        if (!_targetEffectDic.Remove(target, out var arc)) return;
        // The entry and the subscription go before the stop, so that stopping the arc does not
        // lead back here.
        arc.onActorStop -= OnActorStop;
        if (arc.IsAlive()) arc.StopIfNot();
    }

    void Release()
    {
        // Makes a repeated call harmless, such as letting go after the ammunition has run out.
        if (!_isHeld) return;
        _isHeld = false;
        StopRoutine(_mainRoutine);
        _stopShootingEvent.Raise(Actor);
        foreach (var target in _targetEffectDic.Keys.ToArray()) Unlink(target);
        _soundTimeline.Required.StopIfNot();
    }
}

/// <summary>The data of an arc's effect, which damages its target and slows it down.</summary>
public class ElectricEffectManifest : MBDataSetManifest
{
    public DSInstaller<EffectApplierDataset> EffectDataset = new();
    public DSInstaller<FloatOverTimeEffectDataset> DamageEffectDataset = new();
    public DSInstaller<FloatEffectDataset> SlowDownEffectDataset = new();

    /// <summary>
    /// Each dataset is put on the actor by its own call, so an added field needs one too.
    /// </summary>
    public override void OnInstallManifestData(IActor? actor)
    {
        EffectDataset.InstallField(actor);
        DamageEffectDataset.InstallField(actor);
        SlowDownEffectDataset.InstallField(actor);
    }
}
