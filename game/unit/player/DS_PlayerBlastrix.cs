namespace Blastrix;

/// <summary>How the player's touch fires.</summary>
public enum PlayerBlastrixExplodeInputState
{
    ExplosionDisabled = 0,
    ExplodeOnInputRelease = 1,
    AutoExplodeWhileHasInput = 2,
}

/// <summary>What only the player's unit has: a fire mode.</summary>
public class DS_PlayerBlastrix : DataSet
{
    /// <summary>Whoever steers less than about 41 degrees away goes the same way.</summary>
    public const float SameWay = 0.75f;

    [Authored] PlayerBlastrixExplodeInputState _explodeInputState = PlayerBlastrixExplodeInputState.ExplodeOnInputRelease;
    bool _autoFireActive;
    Vector2? _heldTowards;

    public event Action<IDataSetContext?, PlayerBlastrixExplodeInputState, PlayerBlastrixExplodeInputState>? onExplodeInputStateChanged;
    public event Action<IDataSetContext?, bool>? onAutoFireActiveChanged;
    public event Action? onIsAutoFireHeldChanged;

    public PlayerBlastrixExplodeInputState ExplodeInputState { get => _explodeInputState; set => Change(ref _explodeInputState, value, onExplodeInputStateChanged); }

    /// <summary>Whether shots follow each other right now, because the player holds the input.</summary>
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

    /// <summary>Whether the shots wait, because no bomb breaks what the player steers into.</summary>
    public bool IsAutoFireHeld => _heldTowards is not null;

    /// <summary>Makes the shots wait until the player steers another way or begins a new touch.</summary>
    public void HoldAutoFire(Vector2 direction)
    {
        if (!_autoFireActive) return;
        _heldTowards = Vector2.Normalize(direction);
        onIsAutoFireHeldChanged?.Invoke();
    }

    /// <summary>Returns whether the shots wait, after releasing them if this is another way.</summary>
    public bool IsAutoFireHeldTowards(Vector2 direction)
    {
        if (_heldTowards is not { } held) return false;
        if (direction == default || Vector2.Dot(Vector2.Normalize(direction), held) >= SameWay) return true;
        ReleaseAutoFire();
        return false;
    }

    void ReleaseAutoFire()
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
