/*
 * Switches decorations on or off to match the rarity of the item in the actor's item variable. It
 * applies the current item on start, then follows the variable's changes until the behaviour
 * stops.
 */
namespace Blastrix;

/// <summary>Shows the decoration for the rarity of the actor's item. An item without a value counts as common.</summary>
public class ACM_ItemValueDecorators : ActorBehaviour
{
    [Authored] DSVarGetter<ItemKeyProvider> _itemKey = new();
    [Authored] ItemValueDisplay[] _valueDisplays = [];
    /// <summary>
    /// Kept so that stopping unsubscribes from the same variable that starting subscribed to.
    /// </summary>
    IVar<ItemKeyProvider>? _followed;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _followed = _itemKey.Get(Actor)!;
        _followed.onValueChanged += OnItemChanged;
        Apply(_followed.Value);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _followed?.onValueChanged -= OnItemChanged;
    }

    void OnItemChanged(IDataSetContext? context, ItemKeyProvider old, ItemKeyProvider item) => Apply(item);

    void Apply(ItemKeyProvider? item)
    {
        // Without a live item, the decorations stay as they were.
        if (!item.IsAlive()) return;
        var type = item.TryGetDataSet<DS_ItemValue>(out var value) ? value.ItemValueType : ItemValueType.Common;
        // Entries of other rarities are switched off in the same pass, so nothing remains from the
        // previous item.
        foreach (var entry in _valueDisplays)
            foreach (var decoration in entry.ValueDisplays) decoration.SetActive(entry.Type == type);
    }

    public class ItemValueDisplay
    {
        [Authored("value")] public ItemValueType Type;
        public SceneObject[] ValueDisplays = [];
    }
}
