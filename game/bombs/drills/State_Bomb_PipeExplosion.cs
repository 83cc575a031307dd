namespace Blastrix;

/// <summary>Drills a shaft straight down and explodes at the bottom, or as soon as the player touches the screen.</summary>
public class State_Bomb_PipeExplosion : State_WellDriller
{
    static readonly Wait _afterBlast = Wait.Seconds(0.5f);

    [Authored] BlastrixLightRequest _lightRequest = new();

    protected override IEnumerator Work()
    {
        _lightRequest.RequestID = Actor.name;
        // Without this, a steering key held since before the shot would count as the touch that stops the drill.
        Lease.EndInput();
        yield return StartRoutine(TurnNoseDown());
        Log.Info("rotated " + Lease.HasControl);

        var digger = StartDigging(_lightRequest);
        while (IsDigging && !UnitInput.HasInput) yield return null;
        StopDigging();
        Explode(finishAfterExplosion: false, customPosition: digger.Position);
        Timeline.StopIfNot();
        yield return _afterBlast;
        // A held key steers again, and the next press of the fire key is recognized.
        if (!UnitInput.HasInput) Lease.PressKeysAgain();
        Finish("PipeExplosionBombState");
    }
}
