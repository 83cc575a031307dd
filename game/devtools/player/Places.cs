namespace Blastrix;

/// <summary>Finds the places of the loaded map. Much faster than searching the whole scene.</summary>
static class Places
{
    /// <summary>Weak, because the player may not search again for minutes after it has left a map.</summary>
    static readonly WeakReference _root = new(null);

    static Places() => Statics.OnReset(() => _root.Target = null);

    static State_RunMapPlaces? Root
    {
        get
        {
            var known = (_root.Target as State_RunMapPlaces).OrNull() ?? Objects.FindFirst<State_RunMapPlaces>();
            _root.Target = known;
            return known;
        }
    }

    /// <summary>The active components of the active places.</summary>
    public static List<T> Awake<T>()
    {
        List<T> found = [];
        Root?.GetComponentsInChildren(found);
        return found;
    }

    /// <summary>The blueprints of the map's places of one kind, which the minimap shows.</summary>
    public static IEnumerable<T> Mapped<T>() where T : Component =>
        MapPlaces.Of(DS_MapLoad.GlobalSingle.ActiveMap).Select(place => place.GetComponent<T>()).OfType<T>();

    /// <summary>The places of one kind with their saved data, including inactive ones.</summary>
    public static List<T> Prepared<T>() where T : Actor => Root?.PreparePlaces<T>() ?? [];
}
