namespace Blastrix;

/// <summary>Names the lists of places that stand on a map. It belongs on a root object of the map's scene.</summary>
public class MapPlaces : Component, IChecked
{
    [Authored] PlaceList[] _lists = [];

    /// <summary>The places of a map. They are parts of blueprints.</summary>
    public static IEnumerable<SceneObject> Of(ItemKeyProvider? map) =>
        In(map is null ? null : Assets.Find<SceneAsset>(map.GetDataSet<DS_MapItem>().SceneAssetName)).SelectMany(list => list.Places);

    static IEnumerable<PlaceList> In(SceneAsset? scene) =>
        scene?.Roots.SelectMany(root => root.GetComponent<MapPlaces>()?._lists ?? []) ?? [];

    /// <summary>Places are saved by name, so two of one name would share their data.</summary>
    IEnumerable<string> IChecked.Faults() =>
        from list in _lists
        from place in list.Places
        group list.name by place.name into namesakes
        where namesakes.Count() > 1
        select $"The place \"{namesakes.Key}\" is in {string.Join(" and in ", namesakes)}. Rename one of them.";

    class EveryListIsOnAMap : IContentRule
    {
        public IEnumerable<string> Faults() =>
            from list in Assets.FindAll<SceneObject>().Select(blueprint => blueprint.GetComponent<PlaceList>()).OfType<PlaceList>()
                .Except(Assets.FindAll<SceneAsset>().SelectMany(In))
            select $"{Content.PlaceOf(list.sceneObject)}: No map names \"{list.name}\". Let it join the slot of a map, such as FirstMapPlaces.";
    }
}

/// <summary>Marks a blueprint as a list of places: each of its children stands on the map, at its position and under its name.</summary>
public class PlaceList : Component
{
    public IEnumerable<SceneObject> Places => transform.Children.Select(child => child.sceneObject);
}

/// <summary>Changes when a place is awake. Without it, a place wakes and sleeps with the tile at its position.</summary>
public class PlaceReach : Component
{
    /// <summary>It runs from the map's start, wherever the unit is. The ground around it may be asleep.</summary>
    public bool IsAlwaysAwake;
    /// <summary>It is awake with any tile up to this far above or below its position.</summary>
    public float Above, Below;
}

/// <summary>A sleeping place does not hear the map's reset. One with such a component is woken for it, and the component is called.</summary>
public interface IResetWithMap : IComponentInterface
{
    void ResetWithMap();
}
