namespace Norvane;

public struct NorqInitialRelationSetup
{
    public RelationKey Key;
    public SceneObject Instance;
}

public readonly record struct NorqRelationEventArgs(IActor? EventSender, IActor Relative, RelationKey RelationKey);

/// <summary>A path of relations from one actor to another.</summary>
public class AssetRelationStack : DataAsset
{
    [Authored] RelationKey[] _stack = [];

    public RelationKey[] Stack => _stack;
}

/// <summary>An actor's links to other actors, by relation: its user, its weapon, its platform.</summary>
public class RelationDataSet : DataSet
{
    [Authored] List<NorqInitialRelationSetup>? _initialRelations;
    readonly Dictionary<RelationKey, HashSet<IActor>> _relativeDictSet = [];
    readonly Dictionary<RelationKey, List<IActor>> _relativeDictList = [];
    readonly Dictionary<IActor, List<RelationKey>> _actorToRelations = new(ReferenceEqualityComparer.Instance);

    public event Action<NorqRelationEventArgs>? onAddedRelation;
    public event Action<NorqRelationEventArgs>? onRemoveRelation;

    public List<NorqInitialRelationSetup>? InitialRelations => _initialRelations;

    public bool ContainsRelation(RelationKey key) => _relativeDictList.ContainsKey(key);
    public bool ContainsRelativeInRelation(RelationKey key, IActor relative) => _relativeDictSet.TryGetValue(key, out var set)
        && set.Contains(relative);
    /// <summary>Returns the relatives under the key, in the order they were added. Callers must not modify the list.</summary>
    public List<IActor> GetRelationRelativeList(RelationKey key) => _relativeDictList[key];

    /// <summary>Returns the actor at the end of the path or, if a step is missing, the last one reached.</summary>
    public IActor? GetRelativeAtAddress(RelationKey[] stack)
    {
        IActor? reached = null;
        var at = this;
        foreach (var key in stack)
        {
            if (!at._relativeDictList.TryGetValue(key, out var relatives) || relatives.Count == 0) break;
            reached = relatives[0];
            at = reached.GetDataSet<RelationDataSet>();
        }
        return reached;
    }

    public void TryAddRelation(RelationKey key, IActor potentialRelative)
    {
        ArgumentNullException.ThrowIfNull(potentialRelative);
        if (ContainsRelativeInRelation(key, potentialRelative)) return;
        if (!_relativeDictSet.TryGetValue(key, out var set))
        {
            _relativeDictSet[key] = set = new(ReferenceEqualityComparer.Instance);
            _relativeDictList[key] = [];
        }
        set.Add(potentialRelative);
        _relativeDictList[key].Add(potentialRelative);
        if (!_actorToRelations.TryGetValue(potentialRelative, out var keys)) _actorToRelations[potentialRelative] = keys = [];
        keys.Add(key);
        onAddedRelation?.Invoke(new(Actor, potentialRelative, key));
    }

    public void TryRemoveRelation(RelationKey key, IActor relative)
    {
        if (!_relativeDictSet.TryGetValue(key, out var set) || !set.Remove(relative)) return;
        _relativeDictList[key].Remove(relative);
        _actorToRelations[relative].Remove(key);
        onRemoveRelation?.Invoke(new(Actor, relative, key));
    }

    /// <summary>Removes the actor from every relation, in the order the relations were added.</summary>
    public void TryRemoveRelative(IActor relative)
    {
        if (!_actorToRelations.TryGetValue(relative, out var keys)) return;
        while (keys.Count > 0) TryRemoveRelation(keys[0], relative);
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        foreach (var relation in _initialRelations ?? [])
            if (relation.Instance.GetComponent<IActor>() is { } relative) TryAddRelation(relation.Key, relative);
            else Log.Error($"{relation.Instance.name} carries no actor and cannot become a relative.", relation.Instance);
    }
}
