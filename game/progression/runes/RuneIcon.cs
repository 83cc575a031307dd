/*
 * Shows rune icons that are loaded on request. RuneIcon owns one request and one clone at a time:
 * Show clears the former icon, requests the new one, and OnLoaded places the clone. The two
 * behaviours differ only in their source, the slot's key or the actor's item variable. Both draw
 * once at the start, then follow changes, and clear the icon when they stop.
 */
namespace Blastrix;

/// <summary>Loads a rune's icon and shows it in the size of its parent, until it is cleared or replaced.</summary>
public sealed class RuneIcon
{
    DS_RuneItem? _requestedRuneItem;
    SceneObject? _instance;
    Transform _parent = null!;

    /// <summary>With null, only clears the icon.</summary>
    public void Show(ItemKeyProvider? rune, Transform place)
    {
        // Must come before the fields are overwritten, since Clear needs the former rune item to
        // release its asset.
        Clear();
        // Set before the request, because OnLoaded reads it whenever the asset arrives.
        _parent = place;
        _requestedRuneItem = rune?.GetDataSet<DS_RuneItem>();
        _requestedRuneItem?.IconBlueprint.RequestAsset(this, OnLoaded).Forget();
    }

    public void Clear()
    {
        if (_instance.IsAlive()) _instance.Destroy();
        // Uses the same owner and callback as the request in Show, so that the release matches it.
        // The item is forgotten afterwards, and a second Clear does nothing.
        _requestedRuneItem?.IconBlueprint.RequestRelease(this, OnLoaded);
        (_instance, _requestedRuneItem) = (null, null);
    }

    void OnLoaded(SceneObject? blueprint)
    {
        if (blueprint is null) return;
        // Only the clone is resized and later destroyed; the loaded blueprint is shared and stays
        // as it is.
        _instance = Objects.Clone(blueprint, _parent);
        var rect = (RectTransform)_instance.transform;
        rect.ResetLocalValues();
        rect.Pivot = new(0.5f);
        rect.Fill();
    }
}

/// <summary>Shows the icon of the rune in its actor's slot.</summary>
public class ACM_SetRuneSlotIcons : ActorBehaviour
{
    readonly RuneIcon _icon = new();
    IRuneSlotDisplay _runeSlotDisplay = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _runeSlotDisplay = Actor.GetDataSet<IRuneSlotDisplay>();
        Refresh(null, _runeSlotDisplay.RuneKey);
        _runeSlotDisplay.OnRuneKeyChanged += Refresh;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _runeSlotDisplay.OnRuneKeyChanged -= Refresh;
        _icon.Clear();
    }

    /// <summary>
    /// An empty slot's key finds no rune, and Show then only clears the icon.
    /// </summary>
    void Refresh(string? oldKey, string? runeKey) => _icon.Show(RuneKeys.Find(runeKey), transform);
}

/// <summary>Shows the icon of the rune in the actor's item variable.</summary>
[Toolkit]
public class ACM_RuneIcon : ActorBehaviour
{
    readonly RuneIcon _icon = new();
    IVar<ItemKeyProvider> _itemKeyProvider = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _itemKeyProvider = Actor.GetDataSet<IVar<ItemKeyProvider>>();
        Refresh(null, null, _itemKeyProvider.Value);
        _itemKeyProvider.onValueChanged += Refresh;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _itemKeyProvider.onValueChanged -= Refresh;
        _icon.Clear();
    }

    void Refresh(IDataSetContext? context, ItemKeyProvider? oldRune, ItemKeyProvider? rune) => _icon.Show(rune, transform);
}
