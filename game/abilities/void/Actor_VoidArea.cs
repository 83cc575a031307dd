/*
 * Puts a debuff on each actor that enters the void area and ends it when the actor has left or the
 * area stops. The trigger events drive this, and _debuffs links each affected actor to the object
 * that ends its effect. The first debuffs also start a routine that opens the tutorial panel, once
 * the play area is uncovered, and saves that it was shown. The data sets below hold the area's
 * scene references and the saved number of coins, and the manifest installs both.
 */
namespace Blastrix;

/// <summary>A region without gravity, in which the unit moves by its hook.</summary>
public class Actor_VoidArea : Actor
{
    /// <summary>
    /// Holds an actor only while its debuff is in force, so its keys also tell whether anyone is
    /// still inside.
    /// </summary>
    readonly Dictionary<IActor, SimpleDelegationObject> _debuffs = [];
    DS_VoidArea _voidArea = null!;

    static DS_TutorialPersistent Tutorial => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _voidArea = GetDataSet<DS_VoidArea>();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _voidArea.TriggerArea.onTriggerEnterEvent += TriggerEntered;
        _voidArea.TriggerArea.onTriggerExitEvent += TriggerExited;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _voidArea.TriggerArea.onTriggerEnterEvent -= TriggerEntered;
        _voidArea.TriggerArea.onTriggerExitEvent -= TriggerExited;
        // The exit handler is already off, so debuffs of actors still inside must be ended here.
        foreach (var debuff in _debuffs.Values) debuff.EndDelegation();
        _debuffs.Clear();
    }

    // An actor can enter with several colliders. It gets one debuff, which lasts until the last collider has left.
    void TriggerEntered(Collider collider, IActor? actor)
    {
        if (actor is null || _debuffs.ContainsKey(actor)) return;
        var duration = new SimpleDelegationObject(0);
        var effect = actor.TryAddEffect(this, this, _voidArea.VoidDebuffEffect, beginEffect: true, setParentOnEnter: true,
            snapPosRotToParent: true, durationDelegation: duration);
        // An effect that did not start is not recorded, so the next collider of the same actor
        // tries again.
        if (effect is not { IsRunning: true }) return;
        _debuffs[actor] = duration;
        if (!Tutorial.VoidAreaTutorialPanelShown) StartRoutine(ShowTutorial());
    }

    void TriggerExited(Collider collider, IActor? actor)
    {
        // Another collider of the actor may still be inside. The check relies on the area having
        // dropped the leaving collider before it raises the event.
        if (actor is null || _voidArea.TriggerArea.TriggeredActors.Values.Contains(actor)) return;
        if (_debuffs.Remove(actor, out var debuff)) debuff.EndDelegation();
    }

    // A chest that was collected on the way in is opened first.
    IEnumerator ShowTutorial()
    {
        while (PlayArea.IsCovered) yield return Wait.Frame;
        // Both conditions may have changed during the wait: the actor may have left, or a routine
        // from another entry may have shown the panel.
        if (_debuffs.Count == 0 || Tutorial.VoidAreaTutorialPanelShown) yield break;
        if (!GlobalServices.TryGetService<IGameStateDependentPanelProvideService>(out var panels)) yield break;
        panels.PreparePanel(_voidArea.VoidAreaTutorialPanelKey, null, null, alsoOpen: true);
        // Set only after the panel was requested. If the service is missing, the flag stays false
        // and a later entry tries again.
        Tutorial.VoidAreaTutorialPanelShown = true;
        Tutorial.SaveData(null);
    }
}

public class DS_VoidArea : DataSet
{
    public PolygonCollider AreaCollider;
    public TriggerArea2D TriggerArea;
    public SceneObject VoidDebuffEffect;
    public GenericKey VoidAreaTutorialPanelKey;
}

public class DS_VoidAreaPersistent : DataSet
{
    /// <summary>
    /// Goes down by one for each coin collected. At zero or less, no coins are placed when the area
    /// starts.
    /// </summary>
    public int RemainingCoinCount;
}

public class MNF_VoidArea : MBDataSetManifest
{
    [Authored] DSInstaller<DS_VoidArea> _voidArea = new();
    [Authored] DSInstaller<DS_VoidAreaPersistent> _voidAreaPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _voidArea.InstallField(actor);
        _voidAreaPersistent.InstallField(actor);
    }
}
