namespace Blastrix;

/// <summary>
/// Hides the bars and texts over the unit in a range of depths, where they would distract. The object's scale is the height of the range.
/// </summary>
public class PlayerStatusInfoModificationZone : AmbrelGameModeBehaviour
{
    [Authored] bool _blockUpgradeNeededVisual = true;
    /// <summary>For places in the rock: blasts that are too weak still say so.</summary>
    [Authored] bool _onlyBlocksSign;
    [Authored] bool _blockBlastrixBars = true;
    Rect _selfRect;
    bool _gameModeGreetOnce, _isRegistered;

    static ListDataSet<PlayerStatusInfoModificationZone> _modificationZones =>
        GlobalDataSets.GetOrAddDataset<ListDataSet<PlayerStatusInfoModificationZone>>();

    public Rect Rect => _selfRect;
    public bool BlockUpgradeNeededVisual => _blockUpgradeNeededVisual;
    public bool BlockBlastrixBars => _blockBlastrixBars;

    public static bool IsUpgradeNeededVisualBlocked(float depth)
    {
        foreach (var zone in _modificationZones.List)
            if (zone.BlockUpgradeNeededVisual && zone.IsInZone(depth)) return true;
        return false;
    }

    /// <summary>Returns whether hard rock is not mentioned at all at this depth, because there is none to dig.</summary>
    public static bool IsHardRockHidden(float depth)
    {
        foreach (var zone in _modificationZones.List)
            if (zone is { BlockUpgradeNeededVisual: true, _onlyBlocksSign: false } && zone.IsInZone(depth)) return true;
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
        // If the component is disabled or being destroyed, nothing would remove it from the list again.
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
