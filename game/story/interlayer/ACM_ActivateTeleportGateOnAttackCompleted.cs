namespace Blastrix;

/// <summary>Opens a teleporter beside the unit when the chamber's attack is completed. It disappears when the behaviour stops.</summary>
public class ACM_ActivateTeleportGateOnAttackCompleted : ActorBehaviour
{
    const float DistanceToUnit = 2;

    /// <summary>Enabled during the teleport.</summary>
    [Authored] InGamePanelMinimizeRequester _hudHider;
    [Authored] BlastrixTeleporter _teleportGate;
    [Authored] SceneObject _teleportGateObject;
    [Authored] DSGetter<DS_InterLayerPersistent> _interLayerPersistent = new();
    [Authored] DSGetter<DS_InterLayer> _interLayer = new();
    DS_BrixCamera _brixCamera = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _brixCamera = GlobalDataSets.GetDataSet<DS_BrixCamera>();
        _interLayer.GetDataSet(Actor);
        _interLayerPersistent.GetDataSet(Actor)!.onAttackCompleted += OnCompleted;
        Show(false);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _interLayerPersistent.Required.onAttackCompleted -= OnCompleted;
        _teleportGate.OnActorTeleportStarted -= OnTeleportStarted;
        OnTeleported(null);
        Show(false);
    }

    void OnCompleted(IActor chamber)
    {
        if (_interLayer.Required.BlastrixInLayer?.MovementTransform.Position.X is { } x)
            _teleportGate.transform.Position =
                _teleportGate.transform.Position with { X = x < transform.Position.X ? x + DistanceToUnit : x - DistanceToUnit };
        _teleportGate.OnActorTeleportStarted += OnTeleportStarted;
        _teleportGate.OnActorTeleported += OnTeleported;
        Show(true);
    }

    void OnTeleportStarted(IActor unit)
    {
        _teleportGate.OnActorTeleportStarted -= OnTeleportStarted;
        _brixCamera.CameraLimitReleaseReqesting.Add(this);
        _hudHider.enabled = true;
    }

    void OnTeleported(IActor? unit)
    {
        _teleportGate.OnActorTeleported -= OnTeleported;
        _brixCamera.CameraLimitReleaseReqesting.Remove(this);
        _hudHider.enabled = false;
    }

    void Show(bool isShown)
    {
        _teleportGate.sceneObject.SetActive(isShown);
        _teleportGateObject.SetActive(isShown);
    }
}
