/*
 * Takes the game from its first scene to a usable state by working through one content asset.
 * InitializeAsync loads that asset, publishes it through Instance, then registers save services,
 * restores backups, migrates saves, prepares contexts, installs manifests and hands over to
 * ProcessRoutine, which ends by setting IsFinished and raising onFinished. Both methods are
 * coroutines, so nothing happens until an updater runs them. Later phases build on earlier ones,
 * so keep their order.
 */
using System.Diagnostics;

namespace Norvane;

/// <summary>The start-up as defined in content: save back-ends, repairs, contexts, manifests and processes, each list in order.</summary>
public class NorvaneInitializeReferences : DataAsset
{
    const string ResourceName = "InitializeReferences";
    static NorvaneInitializeReferences? _instance;

    static NorvaneInitializeReferences() => Statics.OnReset(() => _instance = null);

    public bool BufferLogsToBeUsedForLater;
    /// <summary>
    /// This default applies where the content sets no services of its own.
    /// </summary>
    public ISaveService[] SaveServiceReferences = [new KeyFileSaveService()];
    public SaveBackup? SaveBackupReference;
    /// <summary>The migrations of saves. Their order is part of the save format: add new ones at the end, and keep them all.</summary>
    public InitializeSaveFileProcess[] SaveFileProcesses = [];
    public SODataSetContext[] InitializedContexts = [];
    public SODataSetManifest[] ImportedManifests = [];
    public InitializeProcess[] InitializeProcesses = [];

    public static NorvaneInitializeReferences? Instance
    {
        // Loads the asset synchronously on the first read if InitializeAsync has not set it yet,
        // as when a scene is opened on its own. A failed load is not remembered: the next read
        // tries again and logs the error again.
        get
        {
            _instance = _instance.OrNull() ?? LoadFromResources();
            if (_instance is null)
                Log.Error("NorvaneInitializeReferences: Could not find Initialize References, make sure you have the InitializeReferences asset in a Resources folder.");
            return _instance;
        }
        set => _instance = value;
    }

    public static NorvaneInitializeReferences? LoadFromResources() => Assets.Find<NorvaneInitializeReferences>(ResourceName);
    public static AssetLoad<NorvaneInitializeReferences> LoadFromResourcesAsync() => Assets.Load<NorvaneInitializeReferences>(ResourceName);
}

/// <summary>Runs the start-up from the content in sequence. Steps that fail or take too long are logged and skipped.</summary>
public static class RuntimeInitializer
{
    const string Tag = "RUNTIME_INITIALIZER: ";

    static RuntimeInitializer() => Statics.OnReset(() =>
    {
        onFinished = null;
        IsFinished = false;
    });

    /// <summary>
    /// Raised once per completed run and not replayed for late subscribers, so check IsFinished
    /// before subscribing, as PreloadSceneProcess does. A reset of the statics drops the
    /// subscribers.
    /// </summary>
    public static event Action? onFinished;
    public static bool IsFinished { get; private set; }

    public static IEnumerator InitializeAsync()
    {
        var watch = Stopwatch.StartNew();
        void Phase(string text) => Log.Info(Tag + text + watch.Elapsed.TotalSeconds + " seconds");
        void Item(string text, string? item) => Log.Info(Tag + text + item + " , time elapsed: " + watch.Elapsed.TotalSeconds + " seconds");

        Log.Info(Tag + "Runtime Initializer is Running...");
        var load = NorvaneInitializeReferences.LoadFromResourcesAsync();
        yield return load;
        yield return null;
        var references = load.Result;
        // Publish the result first, so that code run by the later phases reads this asset from
        // Instance without a second load.
        NorvaneInitializeReferences.Instance = references;
        if (references is null)
        {
            Log.Error(
                Tag + "Could not find Initialize References, make sure you have the InitializeReferences asset in a Resources folder.");
            // The run ends here with IsFinished still false and onFinished not raised.
            yield break;
        }
        if (references.BufferLogsToBeUsedForLater)
        {
            LogCollection.Initialize();
            Phase("Log Buffering is enabled, all logs will be buffered until the end of the initialization process, time elapsed: ");
        }

        SaveMigrations.Use(references.SaveFileProcesses);
        Log.Info(Tag + $"Registering Save Services, time elapsed: {watch.Elapsed.TotalSeconds} seconds, found {references.SaveServiceReferences.Length} services.");
        foreach (var service in references.SaveServiceReferences)
        {
            Item("Registering Save Service, ", service.GetType().Name);
            // Guarded one by one, so that a service that throws does not keep the others from
            // being registered.
            Guard.Run(() => SaveServiceRegistery.RegisterSaveService(service), references);
        }

        if (references.SaveBackupReference is { } backup)
        {
            Phase("Found Backup, time elapsed: ");
            backup.Install();
            yield return DataSet<DS_SaveBackup>.GlobalSingle.RestoreBackupsAsync();
        }
        else Log.Info(Tag + "Did not found Backup Settings, Continuing without backups...");

        if (references.SaveFileProcesses.Length > 0) Phase("Save File Processes started, time elapsed: ");
        // Comes after the restore, so that restored files are migrated too, and before the
        // contexts and manifests.
        SaveMigrations.Run(references.SaveFileProcesses, migration => Item("Processing = ", migration.ProcessName));

        Phase("Context initialization started, time elapsed: ");
        foreach (var context in references.InitializedContexts)
        {
            Item("Initializing resource blackboard, ", context.name);
            Guard.Run(context.PrepareDataIfNot, context);
        }
        yield return null;

        Phase("Manifests installation started, time elapsed: ");
        foreach (var manifest in references.ImportedManifests)
        {
            Item("Installing manifest, ", manifest.name);
            Guard.Run(manifest.Install, manifest);
        }
        yield return null;

        // Elapsed stays frozen from here on, so the total logged next leaves out the time of the
        // processes.
        watch.Stop();
        Phase("Initialization of Initialize Processes started, time elapsed: ");
        yield return ProcessRoutine(references.InitializeProcesses);
    }

    /// <summary>
    /// Starts each process only when the one before has finished or used up its time. A process
    /// that times out is not cancelled; it may still finish later, beside its successors.
    /// </summary>
    public static IEnumerator ProcessRoutine(InitializeProcess[] processes)
    {
        yield return null;
        foreach (var process in processes)
        {
            Log.Info(Tag + "Processing = " + process.name);
            process.ProcessGuarded();
            // With a timeout of 1 and frames of 0.4 seconds, left goes 0.6, 0.2, -0.2: the third
            // frame logs the error and the loop ends. An infinite timeout stays infinite after
            // each subtraction. A process that finishes inside its own call skips the loop.
            for (var left = process.PatienceLeft; !process.IsFinished && left > 0;)
            {
                left -= InitializeProcess.PassFrame();
                if (left < 0) Log.Error("Process " + process.name + " timed out!");
                yield return null;
            }
            yield return null;
        }
        Log.Info(Tag + "Finished");
        // Set before the event, so that handlers already read true.
        IsFinished = true;
        onFinished.InvokeSafe();
    }
}
