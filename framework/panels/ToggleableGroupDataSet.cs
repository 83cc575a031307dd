namespace Norvane;

/// <summary>
/// A group of panels of which one is open at a time, with its current, opening and closing panels and the history. This only stores the
/// data; <see cref="ToggleableGroupControlState"/> updates it.
/// </summary>
public class ToggleableGroupDataSet : DataSet
{
    [Authored] bool _openFirstMemberAtEnter = true;
    /// <summary>The parent of members that are loaded on demand.</summary>
    public Transform? SpawnTransform;
    [Authored] List<SceneObject> _toggleables = [];
    IActor? _opened, _opening;
    readonly List<IActor> _closing = [];

    public event Action<SceneObject>? onAddedToggleable;
    public event Action<SceneObject>? onRemoveToggleable;
    /// <summary>Raised when the open member changes, with the group's actor, the old member and the new one.</summary>
    public event Action<IActor?, IActor?, IActor?>? onOpenedChanged;
    public event Action<IActor?, IActor?, IActor?>? onOpeningChanged;
    /// <summary>Raised when the set of closing members changes, with the group's actor, the member removed and the member added.</summary>
    public event Action<IActor?, IActor?, IActor?>? onClosingChanged;
    [RunTime] public Action<IActor?, IActor>? OnToggleableClosed;

    /// <summary>The members by the ID of their actor.</summary>
    public Dictionary<string, IActor> ToggleableMap { get; } = [];
    /// <summary>The history: the members that most recently began to close, newest last.</summary>
    public List<IActor> PreviousToggleableList { get; } = [];

    public bool OpenFirstMemberAtEnter { get => _openFirstMemberAtEnter; set => _openFirstMemberAtEnter = value; }
    public List<SceneObject> Toggleables => _toggleables;
    public IActor? Opened { get => _opened; set => Change(ref _opened, value, onOpenedChanged); }
    public IActor? Opening { get => _opening; set => Change(ref _opening, value, onOpeningChanged); }
    public IActor? OpenedOrOpening => _opened ?? _opening;
    public List<IActor> Closing => _closing;
    /// <summary>The member to open as soon as another one has closed.</summary>
    public IActor? WaitingForOpening { get; set; }
    public IActor? WaitingForImmediateOpening { get; set; }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        foreach (var member in _toggleables)
            if (member.GetComponent<IActor>() is not { } actor)
                Log.Error("Toggleable group needs IActor component to be able to toggle", member);
            else if (member.GetComponent<IIDDefiner>() is not { } definer)
                Log.Error("Panel needs IIDDefiner component to be able to toggle, you can use IDDefiner component for this purpose",
                    member);
            else if (!ToggleableMap.TryAdd(definer.ID, actor))
                Log.Error("Toggleable group already contains this id: " + definer.ID, member);
    }

    /// <summary>Adds a panel. Its ID must be unique within the group.</summary>
    public void AddToggleable(SceneObject toggleableGO)
    {
        ToggleableMap.Add(toggleableGO.GetComponent<IIDDefiner>()!.ID, toggleableGO.GetComponent<IActor>()!);
        _toggleables.Add(toggleableGO);
        onAddedToggleable?.Invoke(toggleableGO);
    }

    public void RemoveToggleable(SceneObject toggleableGO)
    {
        _toggleables.Remove(toggleableGO);
        onRemoveToggleable?.Invoke(toggleableGO);
        if (TryGetMember(toggleableGO, out var id, out _)) ToggleableMap.Remove(id);
    }

    /// <summary>Finds a member without touching its components, which may already be destroyed.</summary>
    public bool TryGetMember(SceneObject toggleableGO, [NotNullWhen(true)] out string? id, [NotNullWhen(true)] out IActor? actor)
    {
        (id, actor) = ToggleableMap.FirstOrDefault(member => member.Value.sceneObject == toggleableGO);
        return actor is not null;
    }

    public void AddClosing(IActor actor)
    {
        if (_closing.Contains(actor)) return;
        _closing.Add(actor);
        onClosingChanged?.Invoke(Actor, null, actor);
    }

    public void RemoveClosing(IActor actor)
    {
        if (_closing.Remove(actor)) onClosingChanged?.Invoke(Actor, actor, null);
    }

    /// <summary>Adds all actors below the group's actor as members.</summary>
    public void FindToggleablesInChildren()
    {
        _toggleables.Clear();
        if ((Transform ?? Actor?.transform)?.GetComponentInParent<IActor>() is not { } owner) return;
        foreach (var actor in owner.sceneObject.GetComponentsInChildren<IActor>(includeInactive: true))
            if (actor != owner) _toggleables.Add(actor.sceneObject);
    }
}

public class ToggleableGroupManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<ToggleableGroupDataSet> _toggleableGroup = new();

    public override void OnInstallManifestData(IActor? actor) => _toggleableGroup.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_toggleableGroup];
}
