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

    bool _autoFireActive;
    Vector2? _heldTowards;
    Vector2 _heldAt;
    float _lowestResume;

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
            ReleaseAutoFire();
            onAutoFireActiveChanged?.Invoke(Context, value);
        }
    }

    /// <summary>True while automatic fire is paused, because no bomb breaks the obstacle in the steering direction.</summary>
    public bool IsAutoFireHeld => _heldTowards is not null;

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

    /// <summary>Pauses automatic fire until the player steers in another direction, starts a new touch or has left the obstacle.</summary>
    /// <param name="lowestResume">Below this height, the unit has not left it, because all rock there is like this.</param>
    public void HoldAutoFire(Vector2 direction, Vector2 position, float lowestResume = float.NegativeInfinity)
    {
        if (!_autoFireActive) return;
        (_heldTowards, _heldAt, _lowestResume) = (Vector2.Normalize(direction), position, lowestResume);
        onIsAutoFireHeldChanged?.Invoke();
    }

    /// <summary>Returns whether automatic fire is paused. Resumes it first if the unit steers in another direction or has moved on.</summary>
    public bool IsAutoFireHeldTowards(Vector2 direction, Vector2 position)
    {
        if (_heldTowards is not { } held) return false;
        if ((direction == default || Vector2.Dot(Vector2.Normalize(direction), held) >= SameWay) && (position.Y < _lowestResume || !HasMovedOn(held, position - _heldAt)))
            return true;
        ReleaseAutoFire();
        return false;
    }

    // A blast can throw the unit back from the obstacle. That does not count.
    static bool HasMovedOn(Vector2 towards, Vector2 way)
    {
        var ahead = Vector2.Dot(way, towards);
        return ahead > ResumeAhead || (way - ahead * towards).Length() > ResumeSideways;
    }

    public void ReleaseAutoFire()
    {
        if (_heldTowards is null) return;
        _heldTowards = null;
        onIsAutoFireHeldChanged?.Invoke();
    }
}

public class MNF_PlayerBlastrix : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_PlayerBlastrix> _playerBlastrix = new();

    public override void OnInstallManifestData(IActor? actor) => _playerBlastrix.InstallField(actor);
}
