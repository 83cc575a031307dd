namespace Norvane;

/// <summary>Loads panels by ID while somebody needs them, and destroys them when the last requester lets go.</summary>
public interface IToggleableProvideService
{
    /// <summary>Raised with true when a panel has been created, and with false when it is gone or failed to load.</summary>
    Action<string, bool>? OnToggleablePreparedStatusChanged { get; set; }

    bool GetToggleableIfPrepared(string toggleableID, [NotNullWhen(true)] out IActor? toggleable);
    bool IsToggleablePrepared(string toggleableID);

    /// <summary>Calls back once the panel is in its group, at once if it already is. It does not open the panel.</summary>
    void PrepareToggleable(string toggleableID, EngineObject requesting, Action<IActor>? onPrepared);

    /// <summary>Withdraws the requester, and the callback if it is still waiting.</summary>
    void ReleaseToggleable(string toggleableID, EngineObject requesting, Action<IActor>? onPrepared);

    /// <summary>Makes the next load of the panel use another blueprint.</summary>
    void OverrideBlueprint(string toggleableID, AssetReference<SceneObject>? newBlueprint);
    void RemoveOverride(string toggleableID);
}
