/*
 * Puts declared data sets into an actor, a data-asset context or the global store, where a null
 * context means global. Component manifests do this in OnInstallManifestData, helped by the static
 * methods of their base; asset manifests list installers that InstallData runs in turn.
 * AwakeDataSetInstaller and SODataSetManifest install at once if their context is already
 * prepared, and otherwise wait for its onAllowAdditionalDataOnInitialize event. The conditions at
 * the end are evaluated against the same kind of context.
 */
namespace Norvane;

/// <summary>Declares an actor's data sets. Manifests install them in component order while the actor prepares its data.</summary>
public abstract class MBDataSetManifest : Component, IConfigured
{
    bool _isInstalled;

    public bool IsInstalled => _isInstalled;

    /// <summary>Installs into the actor, or globally if the context is not an actor.</summary>
    public void InstallManifestData(IDataSetContext? context)
    {
        OnInstallManifestData(context as IActor);
        // Set only after the hook returns, so a manifest whose hook throws still counts as not
        // installed.
        _isInstalled = true;
    }

    /// <summary>Fills derived fields once, when content is loaded.</summary>
    public void ConfigureEditorData() => OnConfigureEditorData(GetComponentInParent<IActor>());
    void IConfigured.WhenConfigured() => ConfigureEditorData();

    protected virtual void OnConfigureEditorData(IActor? actor) { }
    public abstract void OnInstallManifestData(IActor? actor);
    /// <summary>The installers whose global data sets are removed along with the manifest.</summary>
    protected virtual IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [];

    protected override void WhenDestroyed()
    {
        // An override may list nulls and installers that went into a context: RemoveIfGlobal
        // returns at once unless the last install was global.
        foreach (var installer in GetRemovedGlobalDatasets()) installer?.RemoveIfGlobal();
    }

    protected static void InstallData<T>(IDataSetContext? context, T data) where T : class => DataSetRegistry<T>.SetData(context, data);

    protected static void InstallDictionaryDataElement<T>(IDataSetContext? context, string key, T element) where T : class =>
        DataSetRegistry<T>.SetData(context, element, key);

    /// <summary>
    /// The first element for a context creates its array and later ones join it, so several
    /// manifests can contribute to one array.
    /// </summary>
    protected static void InstallArrayDataElement<T>(IDataSetContext context, T element) where T : class
    {
        if (DataSetArrayRegistry<T>.ContainsData(context)) DataSetArrayRegistry<T>.AddDataElement(context, element);
        else DataSetArrayRegistry<T>.AddData(context, [element]);
    }

    /// <summary>
    /// The detour through object lets the cast compile for unrelated type parameters; an instance
    /// that is not a TTo throws InvalidCastException here.
    /// </summary>
    protected static void BindData<TFrom, TTo>(IDataSetContext? context, TFrom instance) where TFrom : class where TTo : class =>
        DataSetRegistry<TTo>.ShareData(context, (TTo)(object)instance);
}

/// <summary>Declares data sets for a data-asset context, or global ones.</summary>
public abstract class SODataSetManifest : DataAsset
{
    [Authored] bool _installGlobal;
    [Authored] SODataSetContext? _context;

    public SODataSetContext? Context { get => _context; set => _context = value; }

    /// <summary>
    /// The context must be set unless the manifest installs globally.
    /// </summary>
    public void Install()
    {
        if (_installGlobal) InstallData(null);
        else if (_context!.IsDataPrepared) InstallData(_context);
        else _context.onAllowAdditionalDataOnInitialize += OnAllowed;
    }

    public abstract IEnumerable<IDataSetInstaller> GetInstallers();
    protected virtual void OnAfterInstallData(IDataSetContext? context) { }

    protected override void WhenDisabled()
    {
        if (_context.IsAlive()) _context.RemoveData();
    }

    void OnAllowed(IDataSetContext context)
    {
        // Unsubscribes first, so that a later raise of the event cannot install the data sets a
        // second time.
        context.onAllowAdditionalDataOnInitialize -= OnAllowed;
        InstallData(context);
    }

    public void InstallData(IDataSetContext? context)
    {
        foreach (var installer in GetInstallers()) installer.InstallField(context);
        OnAfterInstallData(context);
    }
}

/// <summary>Installs the manifests on its object when it is created: into the nearest parent actor, or globally.</summary>
public class AwakeDataSetInstaller : Component
{
    [Authored] bool _installGlobal;
    [Authored] SceneObject? _manifestGO;

    /// <summary>
    /// MissingInstallerRule reads this too, so both look for manifests on the same object.
    /// </summary>
    internal SceneObject ManifestObject => _manifestGO ?? sceneObject;

    protected override void WhenCreated()
    {
        if (_installGlobal)
        {
            Install(null);
            return;
        }
        // Needs an actor above it unless it installs globally.
        var actor = GetComponentInParent<IActor>()!;
        if (actor.IsDataPrepared) Install(actor);
        else actor.onAllowAdditionalDataOnInitialize += OnAllowed;
    }

    void OnAllowed(IDataSetContext context)
    {
        context.onAllowAdditionalDataOnInitialize -= OnAllowed;
        Install(context);
    }

    void Install(IDataSetContext? context)
    {
        foreach (var manifest in ManifestObject.GetComponents<MBDataSetManifest>()) manifest.InstallManifestData(context);
    }
}

public interface ICondition
{
    bool GetResult(IDataSetContext? context);
}

public abstract class MonoCondition : Component, ICondition
{
    public abstract bool GetResult(IDataSetContext? context);
}

public abstract class SOCondition : DataAsset, ICondition
{
    public abstract bool GetResult(IDataSetContext? context);
}
