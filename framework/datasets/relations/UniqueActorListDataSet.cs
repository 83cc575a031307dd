/*
 * Keeps actors in order in a list and, beside it, in a set that answers membership tests by
 * reference. Adding, replacing, removing and clearing update both, so the two must stay in step.
 * Add and Remove report misuse to the log instead of throwing, and events are raised only after
 * both collections have changed. The manifest at the end installs such a list for an actor.
 */
namespace Norvane;

/// <summary>An ordered list of actors without duplicates. The global groups that events and getters address are such lists.</summary>
public class UniqueActorListDataSet(string listID) : DataSet
{
    readonly List<IActor> _mainList = [];
    readonly HashSet<IActor> _mainSet = new(ReferenceEqualityComparer.Instance);

    public UniqueActorListDataSet() : this("") { }

    public event Action<UniqueActorListDataSet, IActor>? onAdded;
    public event Action<UniqueActorListDataSet, IActor>? onRemoved;
    public event Action<UniqueActorListDataSet>? onChanged;

    /// <summary>
    /// This is the live list; a change made directly to it would bypass the set and the events.
    /// </summary>
    public List<IActor> MainList => _mainList;
    public int Count => _mainList.Count;

    public IActor this[int index]
    {
        get => _mainList[index];
        set
        {
            // Adding to the set doubles as the duplicate test, so a value that is already in the
            // list leaves everything unchanged. A replacement raises no event.
            if (ReferenceEquals(_mainList[index], value) || !_mainSet.Add(value)) return;
            _mainSet.Remove(_mainList[index]);
            _mainList[index] = value;
        }
    }

    public bool Contains(IActor actor) => _mainSet.Contains(actor);

    public void Add(IActor actor)
    {
        if (!_mainSet.Add(actor))
        {
            Log.Error("You've already added main with name " + actor.name + " to " + listID + " list, something is wrong with your logic");
            return;
        }
        _mainList.Add(actor);
        onAdded?.Invoke(this, actor);
        onChanged?.Invoke(this);
    }

    public void TryAdd(IActor actor)
    {
        if (!Contains(actor)) Add(actor);
    }

    public void Remove(IActor actor)
    {
        if (!Contains(actor))
        {
            Log.Error("Main with name " + actor.name + " is already doesn't exist in " + listID + " UniqueMainListDataSet with key " + Key);
            return;
        }
        RemoveAt(_mainList.IndexOf(actor));
    }

    public void RemoveAt(int index)
    {
        var actor = _mainList[index];
        _mainList.RemoveAt(index);
        _mainSet.Remove(actor);
        onRemoved?.Invoke(this, actor);
        onChanged?.Invoke(this);
    }

    public void Clear()
    {
        // Handlers of onRemoved are not called for the actors dropped here; only onChanged is
        // raised.
        _mainList.Clear();
        _mainSet.Clear();
        onChanged?.Invoke(this);
    }
}

[Toolkit]
public class MNF_UniqueActorList : MBDataSetManifest
{
    [Authored] DSInstaller<UniqueActorListDataSet> _actorList = new();

    public override void OnInstallManifestData(IActor? actor) => _actorList.InstallField(actor);
}
