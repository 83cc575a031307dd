namespace Blastrix;

/// <summary>Marks a blueprint as a list of places: each of its children stands on the map, at its position and under its name.</summary>
public class MapPlaces : Component
{
    [Authored] ItemKeyProvider _map = null!;

    /// <summary>The places of a map, from all lists that name it. They are parts of blueprints.</summary>
    public static IEnumerable<SceneObject> Of(ItemKeyProvider? map) => Lists.Where(list => list._map == map).SelectMany(list => list.Places);

    static IEnumerable<MapPlaces> Lists => Assets.FindAll<SceneObject>().Select(blueprint => blueprint.GetComponent<MapPlaces>()).OfType<MapPlaces>();
    IEnumerable<SceneObject> Places => transform.Children.Select(child => child.sceneObject);

    /// <summary>Places are saved by name, so two of one name would share their data.</summary>
    class UniqueNames : IContentRule
    {
        public IEnumerable<string> Faults() =>
            from list in Lists
            from place in list.Places
            group list by (Map: list._map, place.name) into namesakes
            where namesakes.Count() > 1
            select $"{Content.PlaceOf(namesakes.Last().sceneObject)}: The map already has a place \"{namesakes.Key.name}\", in {namesakes.First().name}. Rename one of them.";
    }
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
