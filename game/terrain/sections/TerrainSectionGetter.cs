/*
 * Answers which terrain section a position, a tile or an item key belongs to, and which one is the
 * player's base. OnServiceBegin shares the service, initialises the sections and fills the array
 * and the tile map that lookups read, so it must run before them. Position lookups search outwards
 * from the last section found, while base lookups compare keys with the selected section.
 */
namespace Blastrix;

/// <summary>Finds the terrain section of a position or a tile.</summary>
public interface TerrainSectionService
{
    /// <summary>Returns the index of the section at a position. If there is none, returns the last one found.</summary>
    int GetZoneIndexInWorld(Vector3 worldPos);
    /// <summary>
    /// Outside all zones, this is the item of the section that was found last.
    /// </summary>
    DS_TerrainSectionItem GetTerrainSectionItemInWorld(Vector3 worldPos);
    DS_TerrainSectionItem GetTerrainSectionItemInBase();
    /// <summary>
    /// Null if no section has the selected key.
    /// </summary>
    IActor? GetTerrainSectionActorInBase();
    Dictionary<IActor, DS_TerrainSectionItem> TerrainTileTerrainZoneMap { get; }
    IActor? GetTerrainSectionActor(ItemKeyProvider itemKey);
}

public class TerrainSectionGetter : ActorMonoService<TerrainSectionService>, TerrainSectionService
{
    [Authored] DSGetter<DS_TerrainSectionsControl> _sectionsControl = new();
    [Authored] DSVarGetter<string> _selectedSection = new();
    readonly Dictionary<IActor, DS_TerrainSectionItem> _terrainTileTerrainZoneMap = [];
    /// <summary>
    /// Has the same order as Sections, so an index from GetZoneIndexInWorld is valid for both.
    /// </summary>
    DS_TerrainSectionItem[] _terrainSectionItems = [];
    int _lastFoundIndex;

    public Dictionary<IActor, DS_TerrainSectionItem> TerrainTileTerrainZoneMap => _terrainTileTerrainZoneMap;
    protected override TerrainSectionService Service => this;

    Actor[] Sections => _sectionsControl.Required.TerrainSections;

    protected override void OnAfterInitialize()
    {
        base.OnAfterInitialize();
        _sectionsControl.GetDataSet(Actor);
        _selectedSection.GetDataSet(Actor);
    }

    public override void OnServiceBegin()
    {
        DataSetRegistry<TerrainSectionService>.ShareData(this);
        _terrainTileTerrainZoneMap.Clear();
        _terrainSectionItems = new DS_TerrainSectionItem[Sections.Length];
        for (var i = 0; i < Sections.Length; i++)
        {
            var section = Sections[i];
            // The user is set before initialisation; a section that is already initialised keeps
            // the one it has.
            if (!section.IsInitialized) section.UserActor = Actor;
            section.InitializeIfNot();
            _terrainSectionItems[i] = KeyOf(section).GetDefaultKeeperItemContext().GetDataSet<DS_TerrainSectionItem>();
            // Add throws on a duplicate, so a tile may belong to one section only. The map is
            // cleared above so that the service can begin again.
            foreach (var tile in section.GetDataSet<DS_TerrainSection>().TerrainCellPacks)
                _terrainTileTerrainZoneMap.Add(tile, _terrainSectionItems[i]);
        }
    }

    public override void OnServiceStop() => DataSetRegistry<TerrainSectionService>.UnShareData(this);

    // The player is nearly always in the same section as before, or in a neighbouring one.
    public int GetZoneIndexInWorld(Vector3 worldPos)
    {
        var place = worldPos.XY();
        // Tests the last index, then its neighbours in growing distance, the lower one first. With
        // five sections and a last index of 2, the order is 2, 1, 3, 0, 4. The distance goes up to
        // the length minus one, so the far end is reached even from index 0.
        for (var distance = 0; distance < _terrainSectionItems.Length; distance++)
        {
            // The assignment also remembers the hit as the start of the next search.
            if (IsIn(_lastFoundIndex - distance)) return _lastFoundIndex -= distance;
            if (IsIn(_lastFoundIndex + distance)) return _lastFoundIndex += distance;
        }
        return _lastFoundIndex;

        bool IsIn(int index) => index >= 0 && index < _terrainSectionItems.Length && _terrainSectionItems[index].Zone.Contains(place);
    }

    public DS_TerrainSectionItem GetTerrainSectionItemInWorld(Vector3 worldPos) => _terrainSectionItems[GetZoneIndexInWorld(worldPos)];
    public DS_TerrainSectionItem GetTerrainSectionItemInBase() =>
        DataSetRegistry<InventoryRepresentationKeeper>.GetGlobalData()[_selectedSection.Value].GetDataSet<DS_TerrainSectionItem>();
    public IActor? GetTerrainSectionActorInBase() => Array.Find(Sections, section => KeyOf(section).Key == _selectedSection.Value);
    public IActor? GetTerrainSectionActor(ItemKeyProvider itemKey) => Array.Find(Sections, section => KeyOf(section) == itemKey);

    /// <summary>
    /// The section must be initialised, as its key is read from its data sets.
    /// </summary>
    internal static ItemKeyProvider KeyOf(IActor section) => section.GetDataSet<IVar<ItemKeyProvider>>().Value;
}
