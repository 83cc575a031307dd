namespace Norvane;

/// <summary>A UI counter that item icons fly to.</summary>
public interface IBasicItemDisplay
{
    Animator? Animator { get; }
    IInventory Inventory { get; }
    /// <summary>Where flying icons land.</summary>
    Transform MovementTarget { get; }
    /// <summary>Animates the displayed count from the start value to the end value.</summary>
    void SetItemCountAnimated(ItemKeyProvider itemKey, int startCount, int endCount, float duration, float delay);
    void FlyingItemReached();
}

/// <summary>
/// Maps items to the screen targets that their icons fly to. A target is registered under an item key, under the value of an item's
/// first keyword (for a whole item type), or under any other string. The latest registration wins.
/// </summary>
public class DS_ItemFlyTransforms : DataSet
{
    /// <summary>The target for items without one of their own. Flying icons are parented to it.</summary>
    public Transform DefaultTransform;
    /// <summary>The parent of icons that fly from the world to their counter, behind the popups. Null for the default one.</summary>
    public Transform? PickupParent;

    public Dictionary<string, List<Transform>> FlyTargetsAsTransforms { get; } = [];
    public Dictionary<string, List<IBasicItemDisplay>> FlyTargetsAsItemDisplays { get; } = [];

    public void RegisterFlyTargetAsTransform(string key, Transform transform) => Add(FlyTargetsAsTransforms, key, transform);
    public void RegisterFlyTargetAsDisplay(string key, IBasicItemDisplay display) => Add(FlyTargetsAsItemDisplays, key, display);

    public void RemoveFlyTargetAsTransform(string key, Transform transform)
    {
        if (!FlyTargetsAsTransforms.TryGetValue(key, out var targets)) return;
        targets.Remove(transform);
        targets.RemoveAll(static target => !target.IsAlive());
    }

    public void RemoveFlyTargetAsDisplay(string key, IBasicItemDisplay display)
    {
        if (FlyTargetsAsItemDisplays.TryGetValue(key, out var displays)) displays.Remove(display);
    }

    public Transform GetFlyTransformForItemKey(ItemKeyProvider itemKey) =>
        Latest(FlyTargetsAsTransforms, itemKey.Key) ?? Latest(FlyTargetsAsTransforms, FamilyOf(itemKey))
        ?? Latest(FlyTargetsAsItemDisplays, itemKey.Key)?.MovementTarget ?? DefaultTransform;

    public IBasicItemDisplay? GetFlyActorForItemKey(ItemKeyProvider itemKey) =>
        Latest(FlyTargetsAsItemDisplays, itemKey.Key) ?? Latest(FlyTargetsAsItemDisplays, FamilyOf(itemKey));

    static string? FamilyOf(ItemKeyProvider itemKey) => itemKey.KeyWordInfos is [var first, ..] ? first.FinalValue : null;

    static void Add<T>(Dictionary<string, List<T>> targets, string key, T target)
    {
        if (!targets.TryGetValue(key, out var list)) targets[key] = list = [];
        list.Add(target);
    }

    static T? Latest<T>(Dictionary<string, List<T>> targets, string? key) where T : class =>
        !string.IsNullOrEmpty(key) && targets.TryGetValue(key, out var list) && list.Count > 0 ? list[^1] : null;
}

public class MNF_ItemFlyTransforms : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ItemFlyTransforms> _flyingTransforms = new();

    public override void OnInstallManifestData(IActor? actor) => _flyingTransforms.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_flyingTransforms];
}

/// <summary>Registers a fly target while the state runs.</summary>
public class State_RegisterToFlyingTransforms : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ItemFlyTransforms> _flyingTransforms = DSGetter<DS_ItemFlyTransforms>.SingleGlobal();
    /// <summary>Whether to register under the key of the actor's item.</summary>
    [Authored] bool _registerWithItemKey;
    [Authored] DSVarGetter<ItemKeyProvider> _itemKey = new();
    [Authored] bool _directItemKeyReference;
    [Authored] ItemKeyProvider[] _itemKeyDirect = [];
    [Authored] LoadableSafeItemKeyPicker[] _itemKeyDirectLoadableSafe = [];
    [Authored] bool _registerToCustomKey;
    [Authored] string[] _registeredKeys = [];
    [Authored] Transform _transform;
    readonly List<string> _registered = [];

    public DS_ItemFlyTransforms FlyTransforms => _flyingTransforms.Required;

    protected override void OnGetData()
    {
        base.OnGetData();
        if (_registerWithItemKey) _itemKey.GetDataSet(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_registerWithItemKey) _registered.Add(_itemKey.Value.Key);
        if (_directItemKeyReference)
        {
            foreach (var item in _itemKeyDirect) _registered.Add(item.Key);
            foreach (var item in _itemKeyDirectLoadableSafe) _registered.Add(item.Key!);
        }
        if (_registerToCustomKey) _registered.AddRange(_registeredKeys);
        foreach (var key in _registered) FlyTransforms.RegisterFlyTargetAsTransform(key, _transform);
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var key in _registered) FlyTransforms.FlyTargetsAsTransforms[key].Remove(_transform);
        _registered.Clear();
    }
}
