/*
 * Switches a list of colliders as a unit and then notifies listeners. The list is authored or
 * refilled from the object's own components, and each operation uses its content at the time of
 * the call. Restore ignored pairs before changing the list, because only the other side of each
 * pair is remembered.
 */
namespace Norvane;

/// <summary>Enables and disables several colliders together.</summary>
public interface IColliderHandler : IComponentInterface
{
    void EnableColliders();
    void DisableColliders();
    /// <summary>Replaces the colliders with those on its own object.</summary>
    void InsertCollidersOnObject();
    event Action<IColliderHandler> onEnableColliders;
    event Action<IColliderHandler> onDisableColliders;
    List<Collider3D> Colliders { get; }
}

/// <summary>
/// Enables and disables an object's colliders, changes their layer, and can make them ignore other colliders temporarily.
/// </summary>
[Toolkit]
public class ColliderHandler : Component, IColliderHandler
{
    [Authored] List<Collider3D> _colliders = [];
    readonly HashSet<Collider3D> _ignoredColliderSet = [];

    public event Action<IColliderHandler>? onEnableColliders;
    public event Action<IColliderHandler>? onDisableColliders;

    public List<Collider3D> Colliders => _colliders;

    /// <summary>
    /// Creates a new list, so one obtained earlier from Colliders no longer follows this handler.
    /// </summary>
    public void InsertCollidersOnObject() => _colliders = [.. GetComponents<Collider3D>()];

    public void EnableColliders()
    {
        foreach (var collider in _colliders) collider.enabled = true;
        // Raised on each call, even if nothing changed or the list is empty.
        onEnableColliders?.Invoke(this);
    }

    public void DisableColliders()
    {
        foreach (var collider in _colliders) collider.enabled = false;
        onDisableColliders?.Invoke(this);
    }

    public void SetLayer(string layerName)
    {
        var layer = Layers.Number(layerName);
        // A negative number means an unknown name; returning here leaves all layers untouched.
        if (layer < 0)
        {
            Log.Error($"{name} can't move its colliders to the layer {layerName}, which does not exist.", this);
            return;
        }
        foreach (var collider in _colliders) collider.sceneObject.Layer = layer;
    }

    public void AddIgnoredColliders(List<Collider3D> colliders)
    {
        foreach (var other in colliders)
        {
            // Covers each combination: 2 others and 3 own colliders give 6 pairs.
            foreach (var collider in _colliders) Physics3D.IgnorePair(other, collider);
            _ignoredColliderSet.Add(other);
        }
    }

    public void RestoreCurrentIgnores()
    {
        foreach (var other in _ignoredColliderSet)
            foreach (var collider in _colliders) Physics3D.IgnorePair(other, collider, ignore: false);
        // Once emptied, a repeated restore does nothing until colliders are added again.
        _ignoredColliderSet.Clear();
    }
}
