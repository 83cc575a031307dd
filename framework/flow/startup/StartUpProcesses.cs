namespace Norvane;

/// <summary>Raises an event during the start-up.</summary>
[Toolkit]
public class RaiseEventProcess : InitializeProcess
{
    [Authored] EventField _event = new();

    protected override void OnProcess()
    {
        _event.Raise(null);
        TryNotifyFinished();
    }
}

/// <summary>Creates objects that exist until the application quits.</summary>
[Toolkit]
public class InitProc_InstantiateBlueprints : InitializeProcess
{
    [Authored] SceneObject[] _blueprintsToInstantiate = [];

    protected override void OnProcess()
    {
        foreach (var blueprint in _blueprintsToInstantiate) Guard.Run(() => Scenes.Keep(Objects.Clone(blueprint)), this);
        TryNotifyFinished();
    }
}

/// <summary>Installs a manifest during the start-up.</summary>
[Toolkit]
public class SOManifestInstallInitProc : InitializeProcess
{
    [Authored] SODataSetManifest _dataManifest;

    protected override void OnProcess()
    {
        _dataManifest.Install();
        TryNotifyFinished();
    }
}
