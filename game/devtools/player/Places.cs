namespace Blastrix;

/// <summary>Finds the places of the loaded map, which is much faster than a search of the whole scene.</summary>
static class Places
{
    /// <summary>Weak, since the player may not look for places again for minutes after it has left a map.</summary>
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

    /// <summary>The active components of the places that are awake.</summary>
    public static List<T> Awake<T>()
    {
        List<T> found = [];
        Root?.GetComponentsInChildren(found);
        return found;
    }

    /// <summary>The blueprints of the map's places of that kind, as the minimap shows them.</summary>
    public static IEnumerable<T> Mapped<T>() where T : Component =>
        MapPlaces.Of(DS_MapLoad.GlobalSingle.ActiveMap).Select(place => place.GetComponent<T>()).OfType<T>();

    /// <summary>The places of that kind with their saved data, also those that sleep.</summary>
    public static List<T> Prepared<T>() where T : Actor => Root?.PreparePlaces<T>() ?? [];
}
