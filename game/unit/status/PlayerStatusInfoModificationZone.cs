namespace Blastrix;

/// <summary>
/// Keeps what is shown about the unit away from a range of depths, where something else is to be looked at. It reaches as high
/// as its object is large.
/// </summary>
public class PlayerStatusInfoModificationZone : AmbrelGameModeBehaviour
{
    [Authored] bool _blockUpgradeNeededVisual = true;
    [Authored] bool _blockBlastrixBars = true;
    Rect _selfRect;
    bool _gameModeGreetOnce, _isRegistered;

    static ListDataSet<PlayerStatusInfoModificationZone> _modificationZones => GlobalDataSets.GetOrAddDataset<ListDataSet<PlayerStatusInfoModificationZone>>();

    public Rect Rect => _selfRect;
    public bool BlockUpgradeNeededVisual => _blockUpgradeNeededVisual;
    public bool BlockBlastrixBars => _blockBlastrixBars;

    public static bool IsUpgradeNeededVisualBlocked(float depth)
    {
        foreach (var zone in _modificationZones.List)
            if (zone.BlockUpgradeNeededVisual && zone.IsInZone(depth)) return true;
        return false;
    }

    public static bool IsBlastrixBarsBlocked(float depth)
    {
        foreach (var zone in _modificationZones.List)
            if (zone.BlockBlastrixBars && zone.IsInZone(depth)) return true;
        return false;
    }

    public bool IsInZone(float depth) => -depth >= _selfRect.Min.Y && -depth <= _selfRect.Max.Y;

    public override void OnGameModeGreet(bool wasGreet)
    {
        base.OnGameModeGreet(wasGreet);
        _gameModeGreetOnce = true;
        // A zone that is not enabled, or has been for the last time, would never be taken off the list again.
        if (IsActiveAndEnabled && !IsDying) Register();
    }

    protected override void WhenCreated()
    {
        base.WhenCreated();
        _selfRect = Rect.FromCenter(transform.Position.XY(), transform.WorldScale.XY());
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (_gameModeGreetOnce) Register();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (!_isRegistered) return;
        _isRegistered = false;
        _modificationZones.Remove(this);
    }

    void Register()
    {
        if (_isRegistered) return;
        _isRegistered = true;
        _modificationZones.Add(this);
    }
}
