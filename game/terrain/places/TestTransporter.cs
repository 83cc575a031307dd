namespace Blastrix;

/// <summary>Moves a unit that enters it to a fixed position, through everything in between.</summary>
public class TestTransporter : TriggerArea2D
{
    const string FreezeRequestID = "TestTransporter";
    const float TransportDuration = 2;

    [Authored] Transform _transportedPosition;
    /// <summary>Visible around the unit.</summary>
    [Authored] SceneObject _bubble;
    readonly List<IActor> _transportingActors = [];

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        foreach (var actor in _transportingActors) Release(actor);
        _transportingActors.Clear();
        _bubble.SetActive(false);
    }

    protected override void OnEnterPassed(Collider other, IActor? actor)
    {
        base.OnEnterPassed(other, actor);
        if (actor is null || _transportingActors.Contains(actor)) return;
        _transportingActors.Add(actor);
        StartRoutine(Transport(actor));
    }

    IEnumerator Transport(IActor actor)
    {
        actor.GetDataSet<IBlastrixMovementController>().RequestFreezeMovement(FreezeRequestID, resetVelocity: true);
        var carried = actor.MovementTransform;
        var from = carried.Position.XY();
        // Stop if the player goes home during the transport.
        for (var timer = new Timer(TransportDuration); BrixGameStateProvider.IsPlayerReleased && timer.Tick();)
        {
            carried.Position = _bubble.transform.Position =
                Vector2.Lerp(from, _transportedPosition.Position.XY(), timer.Percentage).XYZ(carried.Position.Z);
            _bubble.SetActive(true);
            yield return Wait.Frame;
        }
        _bubble.SetActive(false);
        if (BrixGameStateProvider.IsPlayerReleased) carried.Position = _transportedPosition.Position;
        Release(actor);
        _transportingActors.Remove(actor);
    }

    static void Release(IActor actor)
    {
        if (actor.IsAlive() && actor.TryGetDataSet<IBlastrixMovementController>(out var movement))
            movement.RequestUnFreezeMovement(FreezeRequestID);
    }
}
