/*
 * Drives the terrain sections through states. State_TerrainSectionsControl settles on a home
 * section, then initialises and begins all sections, and stops them on exit. The section states
 * share DS_TerrainSection: one writes to it whether the player is inside the base, others read its
 * tiles to follow one of them or to pass a map reset on. The remaining states save their actor's
 * data on a reset and publish the base's bounds.
 */
namespace Blastrix;

/// <summary>Runs the terrain sections, and remembers at which section's base the player is.</summary>
public class State_TerrainSectionsControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_TerrainSectionsControl> _terrainSectionsControl = new();
    [Authored, Resolved] DSVarGetter<string> _selectedBase = new();
    DS_TerrainSectionsGlobalPersistent _terrainSectionsGlobalPersistent = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _terrainSectionsGlobalPersistent = GlobalDataSets.GetDataSet<DS_TerrainSectionsGlobalPersistent>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var sections = _terrainSectionsControl.Required.TerrainSections;
        // KeyOf initialises each section it looks at, because the key cannot be read before that.
        var home = Array.Find(sections, section => KeyOf(section).Key == _selectedBase.Value);
        if (home is null)
        {
            // Used when the stored key matches no section, so there must be at least one. It is
            // saved here because OnSelectedBaseChanged is not subscribed yet.
            home = sections[0];
            _selectedBase.Value = KeyOf(home).Key;
            _selectedBase.Required.SaveData(null);
        }
        DefaultPlayerInventory.SetItemCount(KeyOf(home), 1, true);
        // Done here too, since the handler below only sees later changes of the base.
        _terrainSectionsGlobalPersistent.MarkTerrainSectionAsExplored(KeyOf(home));

        foreach (var section in sections)
        {
            // Sections after the home one have not been through KeyOf, so they get their user and
            // initialisation here. For the others the repeated calls change nothing.
            section.UserActor = Actor;
            section.InitializeIfNot();
            section.BeginIfNot();
        }
        _selectedBase.onValueChanged += OnSelectedBaseChanged;
        UntilExit(() => _selectedBase.onValueChanged -= OnSelectedBaseChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var section in _terrainSectionsControl.Required.TerrainSections) section.StopIfNot();
    }

    void OnSelectedBaseChanged(IDataSetContext? context, string old, string selected)
    {
        _selectedBase.Required.SaveData(null);
        // A key without an item is still saved, but marks nothing as explored.
        if (HInventoryExtensions.TryGetItemKeyProviderFromItemKey(selected, out var section))
            _terrainSectionsGlobalPersistent.MarkTerrainSectionAsExplored(section);
    }

    ItemKeyProvider KeyOf(Actor section)
    {
        section.UserActor = Actor;
        section.InitializeIfNot();
        return TerrainSectionGetter.KeyOf(section);
    }
}

/// <summary>Runs one state while a tile of the section is active and another one while none is.</summary>
[Toolkit]
public class SM_TerrainSectionTileActive : MoldedStateMachineComponent
{
    [Authored] StateField _terrainTileActive = new();
    [Authored] StateField _terrainTileNotActive = new();
    [Authored, Resolved] DSGetter<DS_TerrainSection> _terrainSection = new();
    [Authored] int _index;

    /// <summary>
    /// The conditions of the transitions are tested when the tile's events call Evaluate.
    /// </summary>
    protected override bool ForceManualUpdate => true;
    protected override StateField InitialState => IsTileActive ? _terrainTileActive : _terrainTileNotActive;

    Actor Tile => _terrainSection.Required.TerrainCellPacks[_index];
    /// <summary>
    /// A tile that is not initialised counts as inactive, and its data set is not touched.
    /// </summary>
    bool IsTileActive => Tile.IsInitialized && Tile.GetDataSet<DS_TerrainTile>().IsActive;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_terrainTileActive, _terrainTileNotActive, () => !IsTileActive);
        AddCallbackTransition(_terrainTileNotActive, _terrainTileActive, () => IsTileActive);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // The state event is on the tile's data set, so for a tile that is not initialised yet,
        // following has to wait until it begins.
        if (Tile.IsInitialized)
        {
            Follow();
            return;
        }
        Tile.onActorBegin += OnTileBegin;
        UntilExit(() => Tile.onActorBegin -= OnTileBegin);
    }

    void Follow()
    {
        // Kept in a local, so that the handler is removed from the same object it was added to.
        var tile = Tile.GetDataSet<DS_TerrainTile>();
        tile.onCurrentStateChanged += OnTileStateChanged;
        UntilExit(() => tile.onCurrentStateChanged -= OnTileStateChanged);
    }

    void OnTileStateChanged(IActor tile, TerrainTileState old, TerrainTileState state) => Evaluate();

    void OnTileBegin(IActor tile)
    {
        // Removed at once, or a second begin would subscribe to the tile's state twice. The
        // removal on exit then has no effect.
        Tile.onActorBegin -= OnTileBegin;
        Follow();
        // The tile may already have become active before Follow subscribed, and no event would
        // report that.
        Evaluate();
    }
}

/// <summary>Detects whether the player is at the section's base.</summary>
public class State_TerrainSectionTravelArea : ItemKeyOwnerBaseState
{
    const int MinFrames = 7, MaxFrames = 13;

    [Authored] DSGetter<DS_TerrainSection> _terrainSection = new();
    [Authored] DSVarGetter<Bounds> _baseBounds = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        StopAllRoutines();
        StartRoutine(Check(_terrainSection.GetDataSet(Actor)!, _baseBounds.Get(Actor)!.Value));
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
    }

    IEnumerator Check(DS_TerrainSection section, Bounds bounds)
    {
        var player = BRIXPlayerHelper_Blastrix.MovementTransform;
        var (min, max) = (transform.TransformPoint(bounds.Min).XY(), transform.TransformPoint(bounds.Max).XY());
        // Computed once on entry from two opposite corners, so the section must keep its place and
        // must not be rotated while this state runs.
        var baseRect = new Rect(min, max - min);
        while (true)
        {
            section.IsPlayerInsideBaseZone = baseRect.Contains(player.Position.XY());
            // Waits a random 7 to 13 frames, so the flag can lag behind the player by that much.
            // The random count also lets the checks of several sections drift onto different
            // frames.
            for (var frames = Chance.Range(MinFrames, MaxFrames + 1); frames > 0; frames--) yield return null;
        }
    }
}

/// <summary>Forwards the map's reset to the section's tiles.</summary>
public class State_TerrainSectionReset : ItemKeyOwnerBaseState
{
    [Authored] DSGetter<DS_TerrainSection> _terrainSection = new();
    [Authored] EventField<ResetMapRequestArgs> _resetRequest = new();
    [Authored] EventField _tileResetRequest = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_resetRequest, OnResetRequest);
    }

    void OnResetRequest(EventArgs args, ResetMapRequestArgs reset)
    {
        // Raised on each tile separately, so that a tile's own listeners receive it.
        foreach (var tile in _terrainSection.GetDataSet(Actor)!.TerrainCellPacks) _tileResetRequest.Raise(tile);
    }
}

/// <summary>
/// Saves its actor's context data whenever the map is reset.
/// </summary>
public class State_SaveContextOnResetMap : MonoStateComponent
{
    [Authored] EventField<ResetMapRequestArgs> _saveEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_saveEvent, OnReset);
    }

    void OnReset(EventArgs args, ResetMapRequestArgs reset) => Actor.SaveContextData();
}

/// <summary>Publishes the area of the base.</summary>
public class State_SetBoundsToGlobalBaseBounds : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<Bounds> _selfBounds = new();
    [Authored] DSVarGetter<Bounds> _globalBaseBounds = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var own = _selfBounds.Value;
        // The centre moves with the object, while the extents are only scaled. At position (10, 0)
        // with scale 2 and no rotation, centre (0, 2) and extents (5, 3) are passed on as (10, 4)
        // and (10, 6).
        _globalBaseBounds.Get(Actor)!.Value = new(transform.TransformPoint(own.Center), own.Extents * transform.WorldScale);
        // The bounds are published once per entry; nothing here follows later changes.
        FinishIfNot();
    }
}
