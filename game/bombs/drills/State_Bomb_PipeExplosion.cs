namespace Blastrix;

/// <summary>Bores a shaft straight down and explodes at its bottom, or as soon as the player touches the screen.</summary>
public class State_Bomb_PipeExplosion : State_WellDriller
{
    static readonly Wait _afterBlast = Wait.Seconds(0.5f);

    [Authored] BlastrixLightRequest _lightRequest = new();

    protected override IEnumerator Work()
    {
        _lightRequest.RequestID = Actor.name;
        // A steering key that is still held from before the shot would count as the touch that stops the drill.
        Lease.EndInput();
        yield return StartRoutine(TurnNoseDown());
        Log.Info("rotated " + Lease.HasControl);

        var digger = StartDigging(_lightRequest);
        while (IsDigging && !UnitInput.HasInput) yield return null;
        StopDigging();
        Explode(finishAfterExplosion: false, customPosition: digger.Position);
        Timeline.StopIfNot();
        yield return _afterBlast;
        // That key steers on now, and lets the next press of the fire key be heard.
        if (!UnitInput.HasInput) KeyFinger.PressAgain();
        Finish("PipeExplosionBombState");
    }
}
