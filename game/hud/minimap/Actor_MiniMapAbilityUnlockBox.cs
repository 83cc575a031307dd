namespace Blastrix;

/// <summary>
/// A second chance for players who have missed the minimap: once per run, a box that unlocks it appears in the rock below the unit, if the
/// unit is deep and has few bombs left.
/// </summary>
public class Actor_MiniMapAbilityUnlockBox : Actor
{
    const int MinLevel = 2, MaxBombs = 24;
    const float MinDepth = 100, DistanceBelowUnit = 4, RockRadius = 0.5f, GrowSeconds = 0.5f;
    static readonly QueryFilter _rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    /// <summary>Runs while the box is visible.</summary>
    [Authored] StateField _spawnedState = StateField.Optional();
    [Authored] Trigger2DFilter _triggerFilter;
    [Authored] SceneObject _container;
    [Authored] ParticleSystem _unlockEffect;
    [Authored] SceneObject[] _deactivatedListOnCollect = [];
    DS_LockedItem _lockedItem = null!;
    DS_PlayerExpGlobalPersistent? _playerExp;
    ItemKeyProvider? _watchedBomb;

    public int PlayerLevel => _playerExp!.PlayerLevel;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _spawnedState.InitializeIfNeedsInitialize(SOPool);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _playerExp = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        _lockedItem = DS_MiniMapGlobal.GlobalSingle.MiniMapLock;
        if (_lockedItem.IsUnlocked) return;
        BrixGameStateProvider.onPlayerReleasedChanged += OnPlayerReleased;
        if (BrixGameStateProvider.IsPlayerReleased) OnPlayerReleased(true);
    }

    protected override void OnStop()
    {
        base.OnStop();
        BrixGameStateProvider.onPlayerReleasedChanged -= OnPlayerReleased;
        Disarm();
    }

    void OnPlayerReleased(bool isReleased)
    {
        try
        {
            Disarm();
            if (isReleased) Arm();
        }
        catch (Exception error)
        {
            BrixGameStateProvider.onPlayerReleasedChanged -= OnPlayerReleased;
            Log.Exception(error, this);
        }
    }

    void Arm()
    {
        _triggerFilter.Register(OnTrigger);
        if (PlayerLevel >= MinLevel) WatchBombs();
        else _playerExp!.OnPlayerLevelChanged += OnPlayerLevelChanged;
    }

    void Disarm()
    {
        if (_container.IsAlive()) _container.SetActive(false);
        _spawnedState.State.CheckoutIf(this, false);
        _playerExp?.OnPlayerLevelChanged -= OnPlayerLevelChanged;
        _triggerFilter.Unregister(OnTrigger);
        StopWatchingBombs();
    }

    void OnPlayerLevelChanged(int oldLevel, int newLevel)
    {
        if (newLevel < MinLevel) return;
        _playerExp!.OnPlayerLevelChanged -= OnPlayerLevelChanged;
        WatchBombs();
    }

    void WatchBombs()
    {
        _watchedBomb = BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb!;
        _watchedBomb.RegisterOnChange(OnDefaultBombCountChanged);
    }

    void StopWatchingBombs()
    {
        _watchedBomb?.UnregisterOnChange(OnDefaultBombCountChanged);
        _watchedBomb = null;
    }

    void OnDefaultBombCountChanged(string itemKey, int oldCount, int newCount)
    {
        if (_lockedItem.IsUnlocked)
        {
            StopIfNot();
            return;
        }
        var unit = BRIXPlayerHelper_Blastrix.MovementTransform.Position;
        if (newCount > MaxBombs || MathF.Abs(unit.Y) <= MinDepth) return;
        var place = unit - Vector3.UnitY * DistanceBelowUnit;
        if (Physics.OverlapCircle(place.XY(), RockRadius, _rock) is null) return;

        StopWatchingBombs();
        transform.Position = place;
        _container.SetActive(true);
        _container.transform.LocalScale = Vector3.Zero;
        _container.transform.ScaleTo(1, GrowSeconds).Eased(Ease.OutBack);
        _spawnedState.State.CheckoutIf(this, true);
    }

    void OnTrigger(Collider collider, IActor? actor)
    {
        BrixGameStateProvider.onPlayerReleasedChanged -= OnPlayerReleased;
        _triggerFilter.Unregister(OnTrigger);
        _spawnedState.State.CheckoutIf(this, false);
        _unlockEffect.Play();
        _lockedItem.Lock!.Unlock();
        foreach (var part in _deactivatedListOnCollect) part.SetActive(false);
    }
}
