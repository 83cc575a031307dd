/*
 * Runs a visit to a room in which the unit's selected bomb is swapped for a special gun. Entering
 * sets up the HUD, camera and gun, and subscribes CheckGround to the update, where it adds or
 * removes this object as an explosion blocker. Leave undoes all of that and is reached from the
 * exit trigger as well as from OnStop, with _entered telling whether there is anything to undo.
 * The prize is begun and stopped along with the room.
 */
namespace Blastrix;

/// <summary>
/// A room that the unit crosses with the recoil of a borrowed gun, which only fires on the ground. Collecting the prize opens the way back.
/// </summary>
public class PlatformerHiddenTileController : CoreActor
{
    const float GroundReach = 0.05f;
    static readonly QueryFilter _ground = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Environment);

    [Authored] ItemKeyProvider _shotgunFightItemGunKey;
    /// <summary>Minimizes the HUD while it is enabled.</summary>
    [Authored] InGamePanelMinimizeRequester _hudHider;
    [Authored] Trigger2DFilter _entranceFilter, _exitFilter;
    [Authored] RigCamera _camera;
    [Authored] Actor _endPrize;
    [Authored] SceneObject[] _endPortals = [];

    DS_Blastrix _unit = null!;
    CircleCollider _playerCollider2D = null!;
    bool _entered;

    protected override void OnBegin()
    {
        base.OnBegin();
        _unit = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        _playerCollider2D = BRIXPlayerHelper_Blastrix.MovementTransform.GetComponent<CircleCollider>()!;
        _entranceFilter.Register(OnEntrance);
        _exitFilter.Register(OnExit);
        _endPrize.InitializeIfNot();
        // Subscribed before the prize begins, so that no ending of it is missed.
        _endPrize.onActorCancelOrFinish += OnPrizeCollected;
        _endPrize.BeginIfNot();
    }

    protected override void OnStop()
    {
        base.OnStop();
        _entranceFilter.Unregister(OnEntrance);
        _exitFilter.Unregister(OnExit);
        // Unsubscribed before the prize is stopped, so that stopping it here cannot pass for
        // collecting it and open the portals.
        _endPrize.onActorCancelOrFinish -= OnPrizeCollected;
        _endPrize.StopIfNot();
        Leave();
    }

    void OnEntrance(Collider collider, IActor? actor)
    {
        if (_entered) return;
        _entered = _hudHider.enabled = true;
        _camera.Follow = BRIXPlayerHelper_Blastrix.MovementTransform;
        _camera.sceneObject.SetActive(true);
        ClearGunCount();
        _unit.SelectedBombKey = _shotgunFightItemGunKey;
        StaticUpdater.onUpdate += CheckGround;
    }

    void CheckGround()
    {
        // Anything on the Environment layer within 0.05 of the unit's edge counts, on whichever
        // side it is.
        var mayFire =
            Physics.OverlapCircle(_playerCollider2D.transform.Position.XY(), _playerCollider2D.Radius + GroundReach, _ground) is not null;
        // A blocker should be present exactly when firing is not allowed, so differing values mean
        // there is nothing to do. In the air without a blocker both are false, and it is added; on
        // landing both are true, and it is removed.
        if (mayFire != _unit.ExplosionBlockers.Contains(this)) return;
        if (mayFire) _unit.ExplosionBlockers.Remove(this);
        else _unit.ExplosionBlockers.Add(this);
    }

    void OnExit(Collider collider, IActor? actor) => Leave();

    void Leave()
    {
        // Leaving by the exit and then stopping calls this twice. The second call must not reset
        // the bomb again, as the unit may have chosen another since.
        if (!_entered) return;
        _entered = false;
        StaticUpdater.onUpdate -= CheckGround;
        // The unit may still be in the air, and nothing else would remove the blocker.
        _unit.ExplosionBlockers.Remove(this);
        if (IsApplicationQuit || IsBeingDestroyed) return;
        ClearGunCount();
        _unit.SelectedBombKey = _unit.DefaultBomb;
        _hudHider.enabled = false;
        _camera.sceneObject.SetActive(false);
    }

    /// <summary>
    /// Called at both ends of a visit, so no count of the gun is carried in or out.
    /// </summary>
    void ClearGunCount() => GlobalDataSets.GetDataSet<IInventory>().SetItemCount(_shotgunFightItemGunKey, 0, saveImmediately: false);

    void OnPrizeCollected(UsableActorEventArgs args) => _endPortals.SetActiveAll(true);
}
