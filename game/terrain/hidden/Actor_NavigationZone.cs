/*
 * Turns a trigger area into two events, one on entry and one on exit, for listeners that do the
 * actual navigation display. Handlers are attached in OnBegin and detached in OnStop, so the zone
 * reacts only between the two.
 */
namespace Blastrix;

/// <summary>Shows an arrow on the HUD that points left or right to an object, while the unit is inside the zone.</summary>
public class Actor_NavigationZone : SelfStartingActor
{
    [Authored] EventField<SceneObject> _navigateToSceneobject = new(), _stopNavigationToSceneobject = new();
    [Authored] DS_NavigationZone _navigateZone = new();

    protected override void OnInitialize()
    {
        base.OnInitialize();
        // Makes the zone's data available on the actor to others that look up data sets.
        SetDataSet(_navigateZone);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _navigateZone.ZoneTrigger.onTriggerEnterEvent += OnEntered;
        _navigateZone.ZoneTrigger.onTriggerExitEvent += OnExited;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _navigateZone.ZoneTrigger.onTriggerEnterEvent -= OnEntered;
        _navigateZone.ZoneTrigger.onTriggerExitEvent -= OnExited;
    }

    /// <summary>
    /// Both events carry the same object, so a listener can tell which navigation to end. Neither
    /// handler looks at the collider or the actor.
    /// </summary>
    void OnEntered(Collider collider, IActor? actor) => _navigateToSceneobject.Raise(this, _navigateZone.NavigatedSceneObject);
    void OnExited(Collider collider, IActor? actor) => _stopNavigationToSceneobject.Raise(this, _navigateZone.NavigatedSceneObject);
}

public class DS_NavigationZone : DataSet
{
    public TriggerArea2D ZoneTrigger;
    public SceneObject NavigatedSceneObject;
}

[Toolkit]
public class MNF_NavigationZone : MBDataSetManifest
{
    public DSInstaller<DS_NavigationZone> Zone = new();

    public override void OnInstallManifestData(IActor? actor) => Zone.InstallField(actor);
}
