/*
 * Bundles the data sets that make up one ore item, and checks the ore in the content. The two
 * nested rules go through Ores and yield a message for an ore that lacks a placement, a map's
 * list, an icon or a price. DS_MineResourceItem holds the materials of the ore, creates their
 * dimmed copies on first request and destroys those when the data is removed.
 */
namespace Blastrix;

/// <summary>The item of an ore.</summary>
public class SOContext_MineResourceItem : ItemKeyProviderDataSetContext
{
    public DSInstaller<StringVar> ItemName = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    public DSInstaller<DS_LocalizedString> LocalizedString = new();
    public DSInstaller<DS_BlastrixCollectedItemCommon> Collected = new();
    public DSInstaller<SellAbleItemDataset> SellableItemDataset = new();
    public DSInstaller<DS_MineResourceItem> ResourceItemDataset = new();
    public DSInstaller<DS_TerrainSpawnedItem> TerrainSpawnedItem = new();
    public DSInstaller<DS_MiniMapContentItem> MiniMapContentItem = new();

    /// <summary>
    /// A new installer field must be added to this list too, or callers of this method do not
    /// receive it.
    /// </summary>
    public override IDataSetInstaller[] GetInstallers() =>
        [ItemName, IconGetter, LocalizedString, Collected, SellableItemDataset, ResourceItemDataset, TerrainSpawnedItem,
            MiniMapContentItem];

    /// <summary>All ores in content, without the base that they extend.</summary>
    static IEnumerable<SOContext_MineResourceItem> Ores =>
        Assets.FindAll<SOContext_MineResourceItem>().Where(ore => ore.KeyWordInfos.Count > 0);

    /// <summary>The discovery book and the stars of a map can only be completed if all of their ore can be found.</summary>
    class EveryOreCanBeFound : IContentRule
    {
        public IEnumerable<string> Faults() => [];

        /// <summary>
        /// Gathers the three sets once and then compares each ore with them. An ore without a
        /// placement gives only the first message, even if it is also missing from the maps' lists,
        /// because the second check is in the else branch.
        /// </summary>
        public IEnumerable<string> Omissions()
        {
            // Goes from blueprints to their placement manifests, also on inactive children, and on
            // to the key of each active placement. The set drops repeated keys.
            var placed = Assets.FindAll<SceneObject>()
                .SelectMany(blueprint => blueprint.GetComponentsInChildren<MNF_TerrainSpawnedResourcePlacementBase>(includeInactive: true))
                .SelectMany(manifest => manifest.GetActiveResourcePlacements())
                .SelectMany(placements => placements.ActiveResourcePlacements)
                .Select(placement => placement.KeyPlacement).ToHashSet();
            var starred = Assets.FindAll<SOContext_Map>().SelectMany(map => map.MapItemsDiscovery.IncludedMines).ToHashSet();
            // The list is found by its name, so renaming the asset breaks this rule.
            var inBook = Assets.Find<ItemRepresentationList>("BookOres")!.KeyDictionary.Values;
            foreach (var ore in Ores)
                if (!placed.Contains(ore))
                    yield return $"{Content.PlaceOf(ore)}: {ore.name} lies on no map. Add placements to a file like MoonOre.json.";
                else if (inBook.Contains(ore) && !starred.Contains(ore))
                    yield return $"{Content.PlaceOf(ore)}: {ore.name} is in the book, but on no map's list. Add it to the \"mines\" of its map in MapOres.json.";
        }
    }

    class EveryOreHasIconAndPrice : IContentRule
    {
        public IEnumerable<string> Faults() => [];

        public IEnumerable<string> Omissions()
        {
            // Only ores in this list need a price, while the icon is checked for each ore.
            var sold = Assets.Find<ItemRepresentationList>("Ores")!.KeyDictionary.Values;
            foreach (var ore in Ores)
            {
                // Matches a missing getter as well as a direct one without a sprite. Other kinds
                // of getter pass, because their sprite is not looked at here.
                if (ore.IconGetter.DataSet!.IconGetter is null or IconGetter_DirectSprite { Sprite: null })
                    yield return $"{Content.PlaceOf(ore)}: {ore.name} has no icon. Set its sprite in \"IconGetter\".";
                if (sold.Contains(ore) && ore.SellableItemDataset.DataSet!.GivenItems is [])
                    yield return $"{Content.PlaceOf(ore)}: {ore.name} has no price. Set the \"GivenItems\" of \"SellableItemDataset\".";
            }
        }
    }
}

/// <summary>Data that all pieces of one ore share.</summary>
public class DS_MineResourceItem : DataSet
{
    const float LightEfficiency = 0.8f;

    public Material StableMaterial;
    public Material BrokenMaterial;
    /// <summary>The depth at which it is found, in steps of 20 metres.</summary>
    public int FoundDepth;
    /// <summary>From 0 to 15. More valuable ore glows brighter.</summary>
    public int ValueClass;
    /// <summary>
    /// Null until a piece in the dark first asks for them, then reused for later requests.
    /// </summary>
    Material? _noDayLightStableMaterial, _noDayLightBrokenMaterial;

    /// <summary>
    /// The assignment belongs to the dark branch alone, so no copy is created while only daylight
    /// is asked for.
    /// </summary>
    public Material GetStableMaterial(bool hasDayLight) => hasDayLight ? StableMaterial : _noDayLightStableMaterial ??= Dim(StableMaterial);
    public Material GetBrokenMaterial(bool hasDayLight) => hasDayLight ? BrokenMaterial : _noDayLightBrokenMaterial ??= Dim(BrokenMaterial);

    static Material Dim(Material material) => DayLightMaterialHelper.CreateNoDayLightInstance(material, "_BaseColor", LightEfficiency);

    /// <summary>
    /// Destroys just the copies created here and leaves the two authored materials alone. The
    /// fields must be cleared as well, because ??= would otherwise keep returning a destroyed
    /// material if the data is used again.
    /// </summary>
    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        Objects.Destroy(_noDayLightStableMaterial);
        Objects.Destroy(_noDayLightBrokenMaterial);
        _noDayLightStableMaterial = _noDayLightBrokenMaterial = null;
    }
}
