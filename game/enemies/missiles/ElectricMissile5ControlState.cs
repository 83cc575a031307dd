/*
 * Applies the beam's effects to its target on entry, then lays the beam from origin to target
 * every frame. The list _appliedEffects decides how long it lasts: OnEffectEnded takes out each
 * effect that ends, and HoldBeam stops the actor once none is left or either end of the beam is
 * gone. On exit the remaining effects are stopped, so they do not outlast the beam.
 */
namespace Blastrix;

/// <summary>Keeps an electric beam on its target while the beam's effects last.</summary>
public class ElectricMissile5ControlState : MonoStateComponent
{
    const float EffectSeconds = 99;
    /// <summary>The length of the beam's visual at scale 1.</summary>
    const float VisualLength = 1.8f;

    [Authored, Resolved] DSGetter<Missile5Dataset> _missileDataset = new();
    readonly List<IActor> _appliedEffects = [];

    public IActor Target => Beam.Target!;

    Missile5Dataset Beam => _missileDataset.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Beam.ElectricEffectBlueprints.Length == 0) return;
        // Remembered to notice that the state was left during Apply, even if it has been entered
        // again since.
        var entry = Entry;
        foreach (var blueprint in Beam.ElectricEffectBlueprints)
        {
            Apply(blueprint);
            // An effect may kill the target, whereupon the launcher stops this beam.
            if (entry != Entry) return;
        }
        StartRoutine(HoldBeam());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        foreach (var effect in _appliedEffects)
        {
            // Unsubscribed first, because OnEffectEnded would otherwise remove from the list while
            // it is being enumerated.
            effect.onActorCancelOrFinish -= OnEffectEnded;
            effect.StopIfNot();
        }
        _appliedEffects.Clear();
    }

    void Apply(SceneObject blueprint)
    {
        var effect = Actor.GOPool!.Retrieve(blueprint)!.GetComponent<IActor>()!;
        effect.InitializeIfNot();
        effect.UserActor = Target;
        var applier = effect.GetDataSet<EffectApplierDataset>();
        applier.EffectFinalOwner = Actor;
        applier.DurationDelegation.Register(new TimerDelegation(EffectSeconds));
        // Listed and subscribed before the effect begins, so one that ends immediately is still
        // taken out and cannot keep the beam alive.
        _appliedEffects.Add(effect);
        effect.onActorCancelOrFinish += OnEffectEnded;
        effect.BeginIfNot();
    }

    IEnumerator HoldBeam()
    {
        var pose = Actor.MovementTransform;
        // The condition is tested last, so the beam is shown for a frame even if its effects have
        // already ended.
        do
        {
            if (!Target.IsAlive() || !Beam.Origin.IsAlive()) break;
            var way = Target.MovementTransform.Position - Beam.Origin.Position;
            pose.Position = Beam.Origin.Position;
            pose.Rotation = MissileSteps.Facing(way.XY(), pose.Rotation);
            // Stretches the visual along its Y axis: a distance of 3.6 divided by 1.8 gives scale
            // 2.
            Beam.ElectricVFX.transform.LocalScale = new(1, way.Length() / VisualLength, 1);
            yield return Wait.Frame;
        } while (_appliedEffects.Count > 0);
        yield return Wait.Frame;
        Actor.StopIfNot();
    }

    void OnEffectEnded(UsableActorEventArgs end)
    {
        end.Instance.onActorCancelOrFinish -= OnEffectEnded;
        _appliedEffects.Remove(end.Instance);
    }
}

/// <summary>An electric beam. Its launcher sets the origin and the target before it begins.</summary>
public class Missile5Dataset : DataSet
{
    /// <summary>A copy of each is applied to the target.</summary>
    public SceneObject[] ElectricEffectBlueprints = [];
    public SceneObject ElectricVFX;

    /// <summary>
    /// Both must be set before the state is entered. Either can die while the beam lasts, so
    /// HoldBeam checks them again every frame.
    /// </summary>
    public Transform? Origin { get; set; }
    public IActor? Target { get; set; }
}

public class Missile5Manifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<Missile5Dataset> _dataset = new();

    public override void OnInstallManifestData(IActor? actor) => _dataset.InstallField(actor);
}
