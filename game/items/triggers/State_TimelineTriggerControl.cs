namespace Blastrix;

/// <summary>
/// Shows an object on the map until the unit enters it, then plays its timeline, hides it and finishes. It is triggered once per entry.
/// </summary>
public class State_TimelineTriggerControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_TimelineTrigger> _timelineTrigger = new();

    protected DS_TimelineTrigger TimelineTrigger => _timelineTrigger.Required;
    /// <summary>If false on entry, the object stays hidden and the state finishes at once.</summary>
    protected virtual bool ActivateTrigger => true;

    protected override void OnEnter()
    {
        base.OnEnter();
        var isActive = ActivateTrigger;
        TimelineTrigger.Container.SetActive(isActive);
        if (!isActive)
        {
            FinishIfNot();
            return;
        }
        TimelineTrigger.InitialStateAnimation?.Play();
        TimelineTrigger.Trigger.Register(OnTrigger);
    }

    protected override void OnExit()
    {
        base.OnExit();
        TimelineTrigger.UnlockAnimation.Stopped -= OnTimelineStopped;
        TimelineTrigger.Trigger.Unregister(OnTrigger);
        if (TimelineTrigger.Container.IsAlive()) TimelineTrigger.Container.SetActive(false);
    }

    protected virtual void OnTrigger(Collider collider, IActor? actor)
    {
        TimelineTrigger.TriggeredActor = actor;
        TimelineTrigger.Trigger.Unregister(OnTrigger);
        var timeline = TimelineTrigger.UnlockAnimation;
        timeline.Stopped += OnTimelineStopped;
        if (!timeline.IsPlaying) timeline.Play();
    }

    protected virtual void OnTimelineStopped(TimelineDirector timeline)
    {
        TimelineTrigger.Container.SetActive(false);
        FinishIfNot();
    }
}

public class DS_TimelineTrigger : DataSet
{
    /// <summary>Played when the unit enters. The trigger ends with this timeline.</summary>
    public TimelineDirector UnlockAnimation;
    /// <summary>Played once when the object is shown.</summary>
    public TimelineDirector? InitialStateAnimation;
    /// <summary>Holds everything that is visible.</summary>
    public SceneObject Container;
    public Trigger2DFilter Trigger;

    public IActor? TriggeredActor { get; set; }
}

public class MNF_TimelineTrigger : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_TimelineTrigger> _unlockableItemDataset = new();

    protected override void OnConfigureEditorData(IActor? actor)
    {
        base.OnConfigureEditorData(actor);
        if (actor is not null) _unlockableItemDataset.ConfigureEditorData(actor);
    }

    public override void OnInstallManifestData(IActor? actor) => _unlockableItemDataset.InstallField(actor);
}
