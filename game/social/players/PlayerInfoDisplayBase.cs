using Engine;

namespace Blastrix;

/// <summary>
/// Base class for components that show a part of a player's profile. They are updated when the player database, its service and the user's
/// profile exist.
/// </summary>
public abstract class PlayerInfoDisplayBase : Component
{
    protected BlastrixPlayerInformation? _playerInformation;
    protected DS_PlayerDB? _playerDB;
    protected IPlayerDBService? _playerDBService;
    protected DS_PlayerDBPersistent? _playerDBPersistent;
    bool _isInitializing, _isInitialized;

    bool CanInitialize => !_isInitialized && !_isInitializing;
    bool IsReady => _playerDB is not null && _playerDBService is not null && _playerDBPersistent is not null;

    protected override void WhenDestroyed()
    {
        DataSetRegistry<DS_PlayerDB>.UnRegisterDataChanged(OnPlayerDBChanged);
        DataSetRegistry<DS_PlayerDBPersistent>.UnRegisterDataChanged(OnPlayerDBPersistentChanged);
        DataSetRegistry<IPlayerDBService>.UnRegisterDataChanged(OnPlayerDBServiceChanged);
    }

    /// <summary>With null, the display is not changed.</summary>
    public void SetPlayerInformation(BlastrixPlayerInformation? playerInformation)
    {
        _playerInformation = playerInformation;
        if (!_isInitialized) RequestInitialize();
        else if (playerInformation is not null) UpdateDisplay();
    }

    public void RequestInitialize()
    {
        if (!CanInitialize) return;
        _isInitializing = true;
        if (!GlobalDataSets.TryGetDataSet(out _playerDB)) DataSetRegistry<DS_PlayerDB>.RegisterDataChanged(OnPlayerDBChanged);
        if (!GlobalDataSets.TryGetDataSet(out _playerDBPersistent))
            DataSetRegistry<DS_PlayerDBPersistent>.RegisterDataChanged(OnPlayerDBPersistentChanged);
        if (!GlobalServices.TryGetService(out _playerDBService))
            DataSetRegistry<IPlayerDBService>.RegisterDataChanged(OnPlayerDBServiceChanged);
        CheckReady();
    }

    protected abstract void UpdateDisplay();
    /// <summary>Called once before the first update.</summary>
    protected virtual void OnReady() { }

    void CheckReady()
    {
        if (_isInitialized || !IsReady) return;
        (_isInitializing, _isInitialized) = (false, true);
        OnReady();
        if (_playerInformation is not null) UpdateDisplay();
    }

    void OnPlayerDBChanged(DataChangeArgs<DS_PlayerDB> args)
    {
        if (args.NewData is null) return;
        _playerDB = args.NewData;
        DataSetRegistry<DS_PlayerDB>.UnRegisterDataChanged(OnPlayerDBChanged);
        CheckReady();
    }

    void OnPlayerDBPersistentChanged(DataChangeArgs<DS_PlayerDBPersistent> args)
    {
        if (args.NewData is null) return;
        _playerDBPersistent = args.NewData;
        DataSetRegistry<DS_PlayerDBPersistent>.UnRegisterDataChanged(OnPlayerDBPersistentChanged);
        CheckReady();
    }

    void OnPlayerDBServiceChanged(DataChangeArgs<IPlayerDBService> args)
    {
        if (args.NewData is null) return;
        _playerDBService = args.NewData;
        DataSetRegistry<IPlayerDBService>.UnRegisterDataChanged(OnPlayerDBServiceChanged);
        CheckReady();
    }
}

public class PlayerName : PlayerInfoDisplayBase
{
    [Authored] Label[] _texts = [];

    protected override void UpdateDisplay() => _texts.Write(_playerInformation!.ShownName);
}
