namespace Blastrix;

/// <summary>How the player's touch fires.</summary>
public enum PlayerBlastrixExplodeInputState
{
    ExplosionDisabled = 0,
    ExplodeOnInputRelease = 1,
    AutoExplodeWhileHasInput = 2,
}

/// <summary>Data that only the player's unit has: the fire mode.</summary>
public class DS_PlayerBlastrix : DataSet
{
    /// <summary>The cosine of about 41 degrees. Smaller deviations count as the same direction.</summary>
    public const float SameWay = 0.75f;

    [Authored] PlayerBlastrixExplodeInputState _explodeInputState = PlayerBlastrixExplodeInputState.ExplodeOnInputRelease;
    /// <summary>How far the unit must move sideways, and in the steering direction, before automatic fire resumes.</summary>
    const float ResumeSideways = 1.5f, ResumeAhead = 0.5f;
    /// <summary>This close below the top of the hard rock, a blast upwards gets the unit out of it.</summary>
    const float WayOut = 1.5f, Upwards = 0.2f;

    bool _autoFireActive;
    readonly List<Hold> _holds = [];
    Hold? _hold;

    public event Action<IDataSetContext?, PlayerBlastrixExplodeInputState, PlayerBlastrixExplodeInputState>? onExplodeInputStateChanged;
    public event Action<IDataSetContext?, bool>? onAutoFireActiveChanged;
    public event Action? onIsAutoFireHeldChanged;

    public PlayerBlastrixExplodeInputState ExplodeInputState
    {
        get => _explodeInputState;
        set
        {
            var wasInterrupted = IsAutoModeInterrupted;
            IsAutoModeInterrupted = false;
            Change(ref _explodeInputState, value, onExplodeInputStateChanged);
            if (wasInterrupted) onIsAutoFireHeldChanged?.Invoke();
        }
    }

    /// <summary>True while the unit fires automatically, because the player holds the input.</summary>
    public bool AutoFireActive
    {
        get => _autoFireActive;
        set
        {
            if (_autoFireActive == value) return;
            _autoFireActive = value;
            SetHold(null); // it is found again if the new touch aims at the same obstacle
            onAutoFireActiveChanged?.Invoke(Context, value);
        }
    }

    /// <summary>True while automatic fire is paused, because no bomb breaks the obstacle in the steering direction.</summary>
    public bool IsAutoFireHeld => _hold is not null;

    /// <summary>Whether the automatic mode will be resumed, unless the player chooses another one.</summary>
    public bool IsAutoModeInterrupted { get; private set; }

    /// <summary>Replaces the automatic mode with the manual one, until it is resumed or the player chooses a mode.</summary>
    public void InterruptAutoMode()
    {
        if (ExplodeInputState != PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput) return;
        IsAutoModeInterrupted = true;
        Change(ref _explodeInputState, PlayerBlastrixExplodeInputState.ExplodeOnInputRelease, onExplodeInputStateChanged);
    }

    public void ResumeAutoMode()
    {
        if (IsAutoModeInterrupted) ExplodeInputState = PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput;
    }

    /// <summary>The direction in which the player steers while automatic fire is paused.</summary>
    public Vector2 HeldTowards => _hold?.Towards ?? default;

    /// <summary>
    /// Pauses automatic fire in that direction until the unit has left the obstacle. Neither a new touch nor steering to and fro between
    /// obstacles resumes it.
    /// </summary>
    /// <param name="lowestResume">Below this height, the unit has not left it, because all rock there is like this.</param>
    public void HoldAutoFire(Vector2 direction, Vector2 position, float? lowestResume = null)
    {
        if (!_autoFireActive) return;
        _holds.Add(_hold = new(Vector2.Normalize(direction), lowestResume) { Position = position });
        onIsAutoFireHeldChanged?.Invoke();
    }

    /// <summary>Called while the unit moves along the obstacle.</summary>
    public void StayHeldAt(Vector2 position) => _hold?.Position = position;

    /// <summary>Returns whether automatic fire is paused in that direction.</summary>
    public bool IsAutoFireHeldTowards(Vector2 direction, Vector2 position)
    {
        Hold? found = null;
        for (var i = _holds.Count - 1; i >= 0; i--)
        {
            var hold = _holds[i];
            var way = position - hold.Position;
            var hasMovedOn = !(position.Y < hold.LowestResume) && HasMovedOn(hold.Towards, way);
            hold.WasLeft |= hasMovedOn;
            if (direction.Y > Upwards && position.Y > hold.LowestResume - WayOut) continue;
            if (hasMovedOn || hold.WasLeft && way.Length() > ResumeSideways) continue;
            if (direction == default ? hold == _hold : Vector2.Dot(Vector2.Normalize(direction), hold.Towards) >= SameWay) found ??= hold;
        }
        SetHold(found);
        return found is not null;
    }

    // A blast can throw the unit back from the obstacle. That does not count.
    static bool HasMovedOn(Vector2 towards, Vector2 way)
    {
        var ahead = Vector2.Dot(way, towards);
        return ahead > ResumeAhead || (way - ahead * towards).Length() > ResumeSideways;
    }

    public void ReleaseAutoFire()
    {
        _holds.Clear();
        SetHold(null);
    }

    void SetHold(Hold? hold)
    {
        if (_hold == hold) return;
        _hold = hold;
        onIsAutoFireHeldChanged?.Invoke();
    }

    sealed class Hold(Vector2 towards, float? lowestResume)
    {
        public readonly Vector2 Towards = towards;
        public readonly float? LowestResume = lowestResume;
        public Vector2 Position;
        /// <summary>
        /// True if the unit has left the obstacle. If it returns to this place, for example by moving up and down at a wall, fire is paused
        /// again.
        /// </summary>
        public bool WasLeft;
    }
}

public class MNF_PlayerBlastrix : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_PlayerBlastrix> _playerBlastrix = new();

    public override void OnInstallManifestData(IActor? actor) => _playerBlastrix.InstallField(actor);
}
