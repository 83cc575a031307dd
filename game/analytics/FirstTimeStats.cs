/*
 * Stores the play time at which the player first enters a terrain tile, selects a base or
 * completes an attack, each in its own dictionary of the current map's MapStatPack. A key that is
 * present marks the event as done, so the states check for it before they record. On entering, a
 * state first deals with what is already true and then listens for changes where needed.
 * TryFindMapStats must succeed before _mapStatPack is used, and Record writes the time and saves.
 */
namespace Blastrix;

/// <summary>Base class for states that store when the player first reaches something on the active map.</summary>
public abstract class FirstTimeStatsState : MonoStateComponent
{
    DS_MapStatPersistent _mapStatPersistent = null!;

    protected MapStatPack? _mapStatPack { get; private set; }
    /// <summary>The map of these objects, which may begin before it is the active one.</summary>
    protected static ItemKeyProvider? ActiveMap => DS_MapLoad.GlobalSingle.CurrentMap;
    protected static IBlastrixGAEventSender Events => GlobalServices.GetService<IBlastrixGAEventSender>();

    protected override void OnGetData()
    {
        base.OnGetData();
        _mapStatPersistent = GlobalDataSets.GetDataSet<DS_MapStatPersistent>();
    }

    /// <summary>
    /// Looks the pack up again on each call and replaces the earlier result, so a failed lookup
    /// leaves _mapStatPack null. It fails when no map is current or TryGetMapStat finds nothing for
    /// it.
    /// </summary>
    [MemberNotNullWhen(true, nameof(_mapStatPack))]
    protected bool TryFindMapStats()
    {
        _mapStatPack = ActiveMap is { } map && _mapStatPersistent.TryGetMapStat(map, out var pack) ? pack : null;
        return _mapStatPack is not null;
    }

    /// <summary>Stores the play time under this ID and saves.</summary>
    protected void Record(Dictionary<string, double> times, string id)
    {
        // Replaces an existing time, so keeping the first one is up to the callers.
        times[id] = GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().ApplicationPlayDuration;
        _mapStatPersistent.SaveStats();
    }
}

/// <summary>Reports the first time that the player enters a block of the ground.</summary>
public class State_TerrainTileStatsControl : FirstTimeStatsState
{
    [Authored, Resolved] DSGetter<DS_TerrainTile> _terrainTile = new();
    [Authored, Resolved] DSVarGetter<int> _id = new();

    string ID => _id.Value.ToString();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!TryFindMapStats() || _mapStatPack.TerrainTileFirstEntranceTime.ContainsKey(ID)) return;
        var tile = _terrainTile.Required;
        tile.onIsPlayerInBoundsChanged += OnIsPlayerInBoundsChanged;
        UntilExit(StopListening);
        // The player may already stand on the tile, which no change would report. StopListening
        // can run here and again on exit, because removing an absent handler does nothing.
        OnIsPlayerInBoundsChanged(Actor, tile.IsPlayerInBounds);
    }

    void OnIsPlayerInBoundsChanged(IActor tile, bool isInBounds)
    {
        if (!isInBounds) return;
        // Stops first, so a later entrance cannot overwrite the stored time.
        StopListening();
        Record(_mapStatPack!.TerrainTileFirstEntranceTime, ID);
        Events.SendSpecialEvent("Environment", "EnterTerrainTile", $"{ActiveMap!.MinimizedKey}_{ID}", Events.GetPlayTimeText(), true);
    }

    void StopListening() => _terrainTile.Required.onIsPlayerInBoundsChanged -= OnIsPlayerInBoundsChanged;
}

/// <summary>Reports the first time that the player moves to a platform.</summary>
public class State_RebaseStatsControl : FirstTimeStatsState
{
    [Authored, Resolved] DSVarGetter<string> _selectedBase = new();

    string SelectedBase => _selectedBase.Value;

    protected override void OnEnter()
    {
        base.OnEnter();
        OnSelectedBaseChanged(null, null, SelectedBase);
        _selectedBase.onValueChanged += OnSelectedBaseChanged;
        UntilExit(() => _selectedBase.onValueChanged -= OnSelectedBaseChanged);
    }

    /// <summary>
    /// Keeps listening after a record, because each base has its own entry. The pack is looked up
    /// at every change, so it belongs to the map that is current then.
    /// </summary>
    void OnSelectedBaseChanged(IDataSetContext? context, string? old, string? selectedBase)
    {
        if (string.IsNullOrEmpty(selectedBase) || !HInventoryExtensions.TryGetItemKeyProviderFromItemKey(selectedBase, out var section))
            return;
        if (!TryFindMapStats()) return;
        // The short name is both the key and the event's text: "TerrainSection_Cave" becomes
        // "Cave".
        var name = section.MinimizedKey.Replace("TerrainSection_", "");
        if (_mapStatPack.BaseFirstEstablishTime.ContainsKey(name)) return;
        Record(_mapStatPack.BaseFirstEstablishTime, name);
        Events.SendSpecialEvent("Environment", "EstablishBase", name, Events.GetPlayTimeText(), true);
    }
}

/// <summary>Stores when the player first beats the attack of a chamber.</summary>
public class State_InterLayerStatsControl : FirstTimeStatsState
{
    [Authored, Resolved] DSGetter<DS_InterLayer> _interLayer = new();
    [Authored, Resolved] DSGetter<DS_InterLayerPersistent> _interLayerPersistent = new();

    string ID => Actor.ActorID;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!TryFindMapStats() || !_interLayer.Required.HasAttack || _mapStatPack.AttackFirstCompleteTime.ContainsKey(ID)) return;
        var attack = _interLayerPersistent.Required;
        // An attack completed before this state began is recorded at once, with the present play
        // time, and needs no handler.
        if (attack.AttackCompleted)
        {
            OnAttackCompleted(Actor);
            return;
        }
        attack.onAttackCompleted += OnAttackCompleted;
        UntilExit(() => attack.onAttackCompleted -= OnAttackCompleted);
    }

    void OnAttackCompleted(IActor chamber) => Record(_mapStatPack!.AttackFirstCompleteTime, ID);
}
