namespace Norvane;

/// <summary>Raises an event in the course of the start-up.</summary>
public class RaiseEventProcess : InitializeProcess
{
    [Authored] EventField _event = new();

    protected override void OnProcess()
    {
        _event.Raise(null);
        TryNotifyFinished();
    }
}

/// <summary>Brings up objects that stay for good.</summary>
public class InitProc_InstantiateBlueprints : InitializeProcess
{
    [Authored] SceneObject[] _blueprintsToInstantiate = [];

    protected override void OnProcess()
    {
        foreach (var blueprint in _blueprintsToInstantiate) Guard.Run(() => Scenes.Keep(Objects.Clone(blueprint)), this);
        TryNotifyFinished();
    }
}

/// <summary>Installs a manifest in the course of the start-up.</summary>
public class SOManifestInstallInitProc : InitializeProcess
{
    [Authored] SODataSetManifest _dataManifest;

    protected override void OnProcess()
    {
        _dataManifest.Install();
        TryNotifyFinished();
    }
}
