namespace Blastrix;

/// <summary>
/// Times the shots of the automatic mode while the player steers. They are saved until there is something to blast in the unit's way.
/// </summary>
sealed class AutoFire(Body body, DS_InputDataset input, DS_PlayerBlastrix player)
{
    /// <summary>How far ahead even a small blast reaches. In rock that is too hard, it only reaches what the unit touches.</summary>
    const float BlastReach = 1, ScratchReach = 0.5f;
    /// <summary>Until the blast, a fast unit gets closer.</summary>
    const float FuseSeconds = 0.15f;
    /// <summary>How far a blast lifts the unit.</summary>
    const float Lift = 1.5f;
    const float Upwards = 0.2f;
    /// <summary>Who steers diagonally upwards and drives at least this fast to the side needs no blast before the next wall.</summary>
    const float DrivingSpeed = 1;
    /// <summary>When the player turns around, the stick passes its middle, where it would aim straight down.</summary>
    const float SteadySeconds = 0.1f;
    /// <summary>It slides past a bump in its shaft if there is a way this far beside it.</summary>
    const float SideStep = 0.6f;
    /// <summary>If it gets no further than this in that time, it is stuck, even if nothing is ahead.</summary>
    const float StuckDistance = 0.3f, StuckSeconds = 1.2f;

    float _timer;
    bool _hasFired;
    /// <summary>The last position that counts as progress, and since when the unit has been there.</summary>
    (Vector2 Position, float Since) _progress;
    (Vector2 Direction, float Since) _steadyAim;

    /// <summary>Whether the first shot can still come early.</summary>
    public bool CanHurry => !_hasFired && State_PlayerFireRequester.DelayBeforeAutoFire - _timer > 0.1f;

    public void Start()
    {
        (_hasFired, _progress) = (false, default);
        _timer = State_PlayerFireRequester.DelayBeforeAutoFire;
    }

    /// <summary>Called after each shot of the player, also one that was fired by hand.</summary>
    public void NoteShot() => _hasFired = true;

    /// <summary>Waits for the full interval again.</summary>
    public void Postpone() => _timer = State_PlayerFireRequester.TimeBetweenAutoFire;

    /// <summary>Called in every frame while the player steers. Returns whether a shot is due.</summary>
    /// <param name="isUrgent">Skips the pause before the shot.</param>
    public bool IsDue(Vector2 aim, bool isUrgent)
    {
        if (Vector2.Dot(aim, _steadyAim.Direction) < DS_PlayerBlastrix.SameWay) _steadyAim = (aim, Clock.Now);
        if (player.IsAutoFireHeldTowards(input.InputDirection, body.Position))
        {
            _progress = default;
            return false;
        }
        _timer = isUrgent ? 0 : _timer - Clock.Delta;
        // The keys can still be held from before a dialogue.
        if (_timer > 0 || Clock.Now - _steadyAim.Since < SteadySeconds || PlayArea.IsCovered || GetsOnByItself(aim)) return false;
        _progress = default;
        Postpone();
        return true;
    }

    bool GetsOnByItself(Vector2 aim)
    {
        // Upwards, only blasts get it on, but none does in the open air.
        if (aim.Y > Upwards) return DrivesOn(aim.X) || !ObstacleAhead.Find(body.Position, aim, BlastReach + Lift);
        if (_progress == default || Vector2.Distance(_progress.Position, body.Position) > StuckDistance)
            _progress = (body.Position, Clock.Now);
        return Clock.Now - _progress.Since < StuckSeconds && IsWayFree(aim);
    }

    bool DrivesOn(float side) => Math.Abs(side) > Upwards && body.Velocity.X * Math.Sign(side) > DrivingSpeed
        && !ObstacleAhead.Find(body.Position, new(Math.Sign(side), 0), BlastReach);

    bool IsWayFree(Vector2 aim)
    {
        var reach = -body.Position.Y > DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth ? ScratchReach : BlastReach;
        reach += Math.Max(0, Vector2.Dot(body.Velocity, aim)) * FuseSeconds;
        if (ObstacleAhead.Find(body.Position, aim, reach) is not { Collider: { } obstacle }) return true;
        var side = new Vector2(-aim.Y, aim.X) * SideStep;
        return DS_TerrainCellItem.Of(obstacle.GetComponentInParent<IActor>()) is not null
            && (!ObstacleAhead.Find(body.Position + side, aim, reach) || !ObstacleAhead.Find(body.Position - side, aim, reach));
    }
}
