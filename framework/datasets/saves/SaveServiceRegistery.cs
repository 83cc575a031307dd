/*
 * Routes saves and loads to the registered services and tracks the objects that take part. `Save`
 * writes to as many services as the usage count allows, while `GetSave` asks them in list order
 * and stops at the first hit. Whatever `GetSave` returns is then introduced if it is persistent,
 * which enters it in the shared list here and in the lists of the services in use. Register
 * services first, because an introduction only reaches those already present.
 */
namespace Norvane;

/// <summary>
/// The save back-ends in order of priority, and all persistent objects in memory. Data sets only load and save through this class.
/// </summary>
public static class SaveServiceRegistery
{
    static readonly List<ISaveService> _registeredSaveServices = [];

    /// <summary>
    /// Both lists are emptied in place, so a reference obtained earlier through the properties sees
    /// the reset too.
    /// </summary>
    static SaveServiceRegistery() => Statics.OnReset(() =>
    {
        _registeredSaveServices.Clear();
        RegisteredPersistentData.Clear();
    });

    public static IReadOnlyList<ISaveService> RegisteredSaveServices => _registeredSaveServices;

    public static List<IPersistentData> RegisteredPersistentData { get; } = [];

    public static void RegisterSaveService(ISaveService saveService)
    {
        // Leaving here keeps a service that is already listed from being initialized twice.
        if (_registeredSaveServices.Contains(saveService)) return;

        // Comes before the insertion, so a service whose initialization throws is never listed.
        saveService.Initialize();
        _registeredSaveServices.AddToOrderedList(saveService, service => service.Priority);
    }

    public static void UnregisterSaveService(ISaveService saveService) => _registeredSaveServices.Remove(saveService);

    public static void Save<T>(string key, string path, T saveData, SaveServiceUsageCount usedServiceCount)
    {
        var count = CountOf(usedServiceCount);
        HDebug.Log($"SaveServiceRegistery: Saving data using {count} services. Type: {typeof(T).Name} list count: {_registeredSaveServices.Count}");
        for (var i = 0; i < count; i++) _registeredSaveServices[i].TrySave(key, path, saveData);
    }

    /// <summary>
    /// Returns the stored value from the first service that has one, or else the default. Anything that files do not contain, such as
    /// references to assets, is copied from the default.
    /// </summary>
    public static T GetSave<T>(string key, string path, T defaultObject, SaveServiceUsageCount usedServiceCount)
    {
        var result = defaultObject;
        for (var i = 0; i < CountOf(usedServiceCount); i++)
        {
            var service = _registeredSaveServices[i];
            // A hit counts even if the stored value is null: the result is then null, not the
            // default, and no later service is asked.
            if (!service.TryGetSave<T>(key, path, out var stored)) continue;
            HDebug.Log($"SaveServiceRegistery: Loaded data using {service.GetServiceName()} key: {key} path: {path}");
            if (stored is not null && defaultObject is not null) SaveFields.Complete(stored, defaultObject);
            if (stored is DataSet loaded && defaultObject is DataSet original) loaded.TakeSaveIdentity(original);
            result = stored;
            break;
        }
        // Applies to the default as well, so an object that was never stored is also registered.
        if (result is IPersistentData data) IntroducePersistentData(data, usedServiceCount);
        return result;
    }

    /// <summary>Registers a persistent object. It replaces another object with the same key and path.</summary>
    public static void IntroducePersistentData(IPersistentData persistentData, SaveServiceUsageCount serviceUsageCount)
    {
        foreach (var known in RegisteredPersistentData)
            if (ReferenceEquals(known, persistentData)) return;

        var (key, path) = (persistentData.SaveKey, persistentData.SavePath);
        // Runs backwards because `RemoveAt` shifts the later items: after removing index 2 of 4,
        // the former item 3 sits at 2 and has already been checked.
        for (var i = RegisteredPersistentData.Count - 1; i >= 0; i--)
        {
            if (RegisteredPersistentData[i].SaveKey != key || RegisteredPersistentData[i].SavePath != path) continue;
            Log.Warning($"SaveServiceRegistery: Attempted to introduce persistent data with key: {key} and path: {path} but a different persistent data with the same key and path already exists. Old persistent data will be removed.");
            RegisteredPersistentData.RemoveAt(i);
        }
        RegisteredPersistentData.Add(persistentData);
        for (var i = 0; i < CountOf(serviceUsageCount); i++)
        {
            var served = _registeredSaveServices[i].RegisteredPersistentData;
            if (!served.Contains(persistentData)) served.Add(persistentData);
        }
        HDebug.Log($"SaveServiceRegistery: Introduced persistent data with key: {key} and path: {path}");
    }

    public static void RemovePersistentData(IPersistentData persistentData)
    {
        RegisteredPersistentData.Remove(persistentData);
        // Goes through all services, since the usage count given at the introduction is not kept.
        foreach (var service in _registeredSaveServices) service.RegisteredPersistentData.Remove(persistentData);
    }

    /// <summary>
    /// With three services, `Single` gives 1 and any other value 3. With none, both give 0, so
    /// `Save` writes nothing and `GetSave` returns the default.
    /// </summary>
    static int CountOf(SaveServiceUsageCount usage) =>
        Math.Min(usage == SaveServiceUsageCount.Single ? 1 : int.MaxValue, _registeredSaveServices.Count);
}
