namespace Blastrix;

/// <summary>The steps of the game cycle: coming home, at home, starting a run, digging.</summary>
public enum BlastrixGameState { None = 0, PreBase = 1, Base = 2, PreRelease = 3, Release = 4 }

/// <summary>
/// The current step of the game cycle, also as one flag for each step. The state's event comes before the flags change. When a flag becomes
/// true, all others are already false.
/// </summary>
public class DS_BlastrixGameState : DataSet<DS_BlastrixGameState>
{
    bool _playerInBase = true, _playerInPreBase, _playerReleased, _playerInPreRelease;
    BlastrixGameState _gameState;

    public event Action<bool>? onPlayerInBaseChanged;
    public event Action<bool>? onPlayerInPreBaseChanged;
    public event Action<bool>? onPlayerReleasedChanged;
    public event Action<bool>? onPlayerInPreReleaseChanged;
    /// <summary>Arguments: old state, new state.</summary>
    public event Action<BlastrixGameState, BlastrixGameState>? onGameStateChanged;

    public bool PlayerInBase { get => _playerInBase; private set => Set(ref _playerInBase, value, onPlayerInBaseChanged); }
    public bool PlayerInPreBase { get => _playerInPreBase; private set => Set(ref _playerInPreBase, value, onPlayerInPreBaseChanged); }
    public bool PlayerReleased { get => _playerReleased; private set => Set(ref _playerReleased, value, onPlayerReleasedChanged); }
    public bool PlayerInPreRelease
    {
        get => _playerInPreRelease;
        private set => Set(ref _playerInPreRelease, value, onPlayerInPreReleaseChanged);
    }

    public BlastrixGameState GameState
    {
        get => _gameState;
        set
        {
            if (_gameState == value) return;
            var old = _gameState;
            _gameState = value;
            onGameStateChanged.InvokeSafe(old, value);
            SetFlags();
        }
    }

    // Read the state again: a listener may have changed it. Clear the old flags before setting the new one.
    void SetFlags()
    {
        var state = _gameState;
        if (state != BlastrixGameState.PreRelease) PlayerInPreRelease = false;
        if (state != BlastrixGameState.Base) PlayerInBase = false;
        if (state != BlastrixGameState.Release) PlayerReleased = false;
        if (state != BlastrixGameState.PreBase) PlayerInPreBase = false;
        switch (state)
        {
            case BlastrixGameState.PreBase: PlayerInPreBase = true; break;
            case BlastrixGameState.Base: PlayerInBase = true; break;
            case BlastrixGameState.PreRelease: PlayerInPreRelease = true; break;
            case BlastrixGameState.Release: PlayerReleased = true; break;
        }
    }

    static void Set(ref bool flag, bool value, Action<bool>? changed)
    {
        if (flag == value) return;
        flag = value;
        changed.InvokeSafe(value);
    }
}

/// <summary>Access to the game state for code without a data set context.</summary>
public static class BrixGameStateProvider
{
    static DS_BlastrixGameState? _gameStateData;

    static BrixGameStateProvider() => Statics.OnReset(() =>
    {
        _gameStateData = null;
        onPlayerInBaseChanged = onPlayerInPreBaseChanged = onPlayerReleasedChanged = onPlayerInPreReleaseChanged = null;
        onGameStateChanged = null;
    });

    public static event Action<bool>? onPlayerInBaseChanged;
    public static event Action<bool>? onPlayerInPreBaseChanged;
    public static event Action<bool>? onPlayerReleasedChanged;
    public static event Action<bool>? onPlayerInPreReleaseChanged;
    public static event Action<BlastrixGameState, BlastrixGameState>? onGameStateChanged;

    public static bool PlayerInBase => _gameStateData is { PlayerInBase: true };
    public static bool PlayerInPreBase => _gameStateData is { PlayerInPreBase: true };
    public static bool IsPlayerReleased => _gameStateData is { PlayerReleased: true };
    public static bool PlayerInPreRelease => _gameStateData is { PlayerInPreRelease: true };
    public static BlastrixGameState GameState => _gameStateData?.GameState ?? BlastrixGameState.None;

    public static void InsertGameStateData(DS_BlastrixGameState gameStateData)
    {
        gameStateData.onPlayerInBaseChanged += OnInBase;
        gameStateData.onPlayerInPreBaseChanged += OnInPreBase;
        gameStateData.onPlayerReleasedChanged += OnReleased;
        gameStateData.onPlayerInPreReleaseChanged += OnInPreRelease;
        gameStateData.onGameStateChanged += OnState;
        _gameStateData = gameStateData;
    }

    public static void RemoveGameStateData(DS_BlastrixGameState gameStateData)
    {
        gameStateData.onPlayerInBaseChanged -= OnInBase;
        gameStateData.onPlayerInPreBaseChanged -= OnInPreBase;
        gameStateData.onPlayerReleasedChanged -= OnReleased;
        gameStateData.onPlayerInPreReleaseChanged -= OnInPreRelease;
        gameStateData.onGameStateChanged -= OnState;
        // The next level may already have registered its own data.
        if (_gameStateData == gameStateData) _gameStateData = null;
    }

    static void OnInBase(bool value) => onPlayerInBaseChanged.InvokeSafe(value);
    static void OnInPreBase(bool value) => onPlayerInPreBaseChanged.InvokeSafe(value);
    static void OnReleased(bool value) => onPlayerReleasedChanged.InvokeSafe(value);
    static void OnInPreRelease(bool value) => onPlayerInPreReleaseChanged.InvokeSafe(value);
    static void OnState(BlastrixGameState old, BlastrixGameState state) => onGameStateChanged.InvokeSafe(old, state);
}

public class MNF_BrixGameState : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixGameState> _gameBaseStateDataset = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _gameBaseStateDataset.InstallField(actor);
        BrixGameStateProvider.InsertGameStateData(_gameBaseStateDataset.DataSet!);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets()
    {
        yield return _gameBaseStateDataset;
        BrixGameStateProvider.RemoveGameStateData(_gameBaseStateDataset.DataSet!);
    }
}
