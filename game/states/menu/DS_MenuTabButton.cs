namespace Blastrix;

/// <summary>A tab of the menu. It is locked, or marked as new, while there is at least one request for that.</summary>
public class DS_MenuTabButton : DataSet
{
    public GenericKey TargetPanelKey;
    public SceneObject[] LockedSceneObjects = [];
    public SceneObject[] UnlockedSceneObjects = [];
    readonly HashSet<INorvaneObject> _lockRequest = [];
    readonly HashSet<INorvaneObject> _newContentRequest = [];

    public event Action<bool>? onIsLockedChanged;
    public event Action<bool>? onHasNewContentChanged;
    /// <summary>Raised after either of the other two.</summary>
    public event Action? onStateChanged;

    public bool IsLocked => _lockRequest.Count > 0;
    public bool HasNewContent => _newContentRequest.Count > 0;

    public void RegisterForLock(INorvaneObject requester)
    {
        if (_lockRequest.Add(requester) && _lockRequest.Count == 1) Raise(onIsLockedChanged, true);
    }

    public void UnRegisterForLock(INorvaneObject requester)
    {
        if (_lockRequest.Remove(requester) && !IsLocked) Raise(onIsLockedChanged, false);
    }

    public void RegisterForNewContent(INorvaneObject requester)
    {
        if (_newContentRequest.Add(requester) && _newContentRequest.Count == 1) Raise(onHasNewContentChanged, true);
    }

    public void UnRegisterForNewContent(INorvaneObject requester)
    {
        if (_newContentRequest.Remove(requester) && !HasNewContent) Raise(onHasNewContentChanged, false);
    }

    void Raise(Action<bool>? flagChanged, bool value)
    {
        flagChanged?.Invoke(value);
        onStateChanged?.Invoke();
    }
}

public class MNF_MenuTabButton : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MenuTabButton> _menuTabButtonDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _menuTabButtonDataset.InstallField(actor);
}
