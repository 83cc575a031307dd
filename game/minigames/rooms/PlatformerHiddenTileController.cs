namespace Blastrix;

/// <summary>A room that is crossed on the recoil of a lent gun, which fires only from the ground. Its prize opens the way back.</summary>
public class PlatformerHiddenTileController : CoreActor
{
    const float GroundReach = 0.05f;
    static readonly QueryFilter ground = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Environment);

    [Authored] ItemKeyProvider _shotgunFightItemGunKey = null!;
    /// <summary>Reduces the HUD while it is enabled.</summary>
    [Authored] InGamePanelMinimizeRequester _hudHider = null!;
    [Authored] Trigger2DFilter _entranceFilter = null!, _exitFilter = null!;
    [Authored] RigCamera _camera = null!;
    [Authored] Actor _endPrize = null!;
    [Authored] SceneObject[] _endPortals = [];

    DS_Blastrix unit = null!;
    CircleCollider _playerCollider2D = null!;
    bool _entered;

    protected override void OnBegin()
    {
        base.OnBegin();
        unit = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        _playerCollider2D = BRIXPlayerHelper_Blastrix.MovementTransform.GetComponent<CircleCollider>()!;
        _entranceFilter.Register(OnEntrance);
        _exitFilter.Register(OnExit);
        _endPrize.InitializeIfNot();
        _endPrize.onActorCancelOrFinish += OnPrizeCollected;
        _endPrize.BeginIfNot();
    }

    protected override void OnStop()
    {
        base.OnStop();
        _entranceFilter.Unregister(OnEntrance);
        _exitFilter.Unregister(OnExit);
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
        unit.SelectedBombKey = _shotgunFightItemGunKey;
        StaticUpdater.onUpdate += CheckGround;
    }

    void CheckGround()
    {
        var mayFire = Physics.OverlapCircle(_playerCollider2D.transform.Position.XY(), _playerCollider2D.Radius + GroundReach, ground) is not null;
        if (mayFire != unit.ExplosionBlockers.Contains(this)) return;
        if (mayFire) unit.ExplosionBlockers.Remove(this);
        else unit.ExplosionBlockers.Add(this);
    }

    void OnExit(Collider collider, IActor? actor) => Leave();

    void Leave()
    {
        if (!_entered) return;
        _entered = false;
        StaticUpdater.onUpdate -= CheckGround;
        // The unit may be in the air, and nobody else would lift the block.
        unit.ExplosionBlockers.Remove(this);
        if (IsApplicationQuit || IsBeingDestroyed) return;
        ClearGunCount();
        unit.SelectedBombKey = unit.DefaultBomb;
        _hudHider.enabled = false;
        _camera.sceneObject.SetActive(false);
    }

    void ClearGunCount() => GlobalDataSets.GetDataSet<IInventory>().SetItemCount(_shotgunFightItemGunKey, 0, saveImmediately: false);

    void OnPrizeCollected(UsableActorEventArgs args) => _endPortals.SetActiveAll(true);
}
