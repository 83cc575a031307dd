namespace Blastrix;

/// <summary>A camera that stays in the middle of the lanes and follows only the unit's depth.</summary>
public class FirstComeWinEventCamera : AmbrelGameModeBehaviour
{
    const float Speed = 5;

    [Authored] float _zOffset = -40, _yOffset;

    public override void OnGameModeStart(bool wasRunning)
    {
        base.OnGameModeStart(wasRunning);
        StartRoutine(Follow());
    }

    IEnumerator Follow()
    {
        while (BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive())
        {
            yield return Wait.EndOfFrame;
            if (!BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive()) yield break;
            var target = new Vector3(transform.Position.X, BRIXPlayerHelper_Blastrix.MovementTransform.Position.Y + _yOffset, _zOffset);
            transform.Position = Vector3.Lerp(transform.Position, target, (Clock.Delta * Speed).Clamp01());
        }
    }
}
