namespace Norvane;

/// <summary>Loads panels by ID on request, and destroys them when the last requester has released them.</summary>
public interface IToggleableProvideService
{
    /// <summary>Called with true when a panel has been created, and with false when it was removed or failed to load.</summary>
    Action<string, bool>? OnToggleablePreparedStatusChanged { get; set; }

    bool GetToggleableIfPrepared(string toggleableID, [NotNullWhen(true)] out IActor? toggleable);
    bool IsToggleablePrepared(string toggleableID);

    /// <summary>Calls back once the panel is in its group, at once if it already is. It does not open the panel.</summary>
    void PrepareToggleable(string toggleableID, EngineObject requesting, Action<IActor>? onPrepared);

    /// <summary>Removes the requester, and its callback if it has not been called yet.</summary>
    void ReleaseToggleable(string toggleableID, EngineObject requesting, Action<IActor>? onPrepared);

    /// <summary>Makes the next load of the panel use another blueprint.</summary>
    void OverrideBlueprint(string toggleableID, AssetReference<SceneObject>? newBlueprint);
    void RemoveOverride(string toggleableID);
}
