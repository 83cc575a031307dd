/*
 * Adds the camera to the global camera dataset when enabled and removes it when disabled. In
 * between it listens for changes of the dataset and moves the camera from the old one to the new
 * one. It can therefore be enabled before the dataset exists.
 */
namespace Blastrix;

/// <summary>Registers a camera of a blueprint or another scene under a key while it exists.</summary>
[Toolkit]
public class EnRegisteredCamera : Component, IConfigured
{
    public enum RegisterType { SelfName = 0, GenericKey = 1, StringInput = 2 }

    [Authored] RigCamera _camera;
    [Authored] bool _alsoSetAsActiveCamera;
    [Authored] RegisterType _registerType;
    [Authored] GenericKey? _genericKey;
    [Authored] string _stringInput = "";

    /// <summary>
    /// Evaluated anew on each use, so its source must not change between adding and removing, or
    /// the removal looks for a different key.
    /// </summary>
    string? Key => _registerType switch
    {
        RegisterType.SelfName => name,
        RegisterType.GenericKey => _genericKey!.ID,
        RegisterType.StringInput => _stringInput,
        _ => null,
    };

    protected override void WhenEnabled()
    {
        if (GlobalDataSets.TryGetDataSet<EnCameraDataset>(out var cameras)) RegisterTo(cameras);
        DataSetRegistry<EnCameraDataset>.RegisterDataChanged(OnCameraDatasetChanged);
    }

    protected override void WhenDisabled()
    {
        if (GlobalDataSets.TryGetDataSet<EnCameraDataset>(out var cameras)) UnRegisterFrom(cameras);
        DataSetRegistry<EnCameraDataset>.UnRegisterDataChanged(OnCameraDatasetChanged);
    }

    public void RegisterTo(EnCameraDataset dataset)
    {
        if (Key is { } key) dataset.AddCamera(key, _camera, _alsoSetAsActiveCamera);
    }

    public void UnRegisterFrom(EnCameraDataset dataset)
    {
        // If the camera is active under this key, the dataset switches to its default camera.
        if (Key is { } key) dataset.RemoveCamera(key);
    }

    void OnCameraDatasetChanged(DataChangeArgs<EnCameraDataset> change)
    {
        if (change.OldData is { } old) UnRegisterFrom(old);
        if (change.NewData is { } now) RegisterTo(now);
    }

    /// <summary>
    /// Searches the component's own object only if no camera is assigned.
    /// </summary>
    void IConfigured.WhenConfigured() => _camera ??= GetComponent<RigCamera>()!;
}
