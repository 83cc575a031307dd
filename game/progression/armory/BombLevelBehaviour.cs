namespace Blastrix;

/// <summary>The base class of displays that depend on their actor's bomb, its upgrade level and the currencies for upgrades.</summary>
public abstract class BombLevelBehaviour : ActorBehaviour
{
    [Authored] DSVarGetter<ItemKeyProvider> _itemKey = new();

    protected IInventory Inventory { get; private set; } = null!;
    protected ItemKeyProvider Bomb => _itemKey.Value;
    /// <summary>Null if the bomb cannot be upgraded.</summary>
    protected UpgradeAbleItemDataset? Upgrades { get; private set; }
    protected int Level => Upgrades?.GetUpgradeLevel(Inventory) ?? 0;

    /// <summary>Called at the start, and when the bomb changes.</summary>
    protected abstract void OnBombChanged();
    protected abstract void OnLevelChanged();
    protected virtual void OnFundsChanged() { }

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        Inventory = GlobalDataSets.GetDataSet<IInventory>();
        _itemKey.Get(Actor);
        _itemKey.onValueChanged += OnKeyChanged;
        Inventory.onItemChanged += OnItemChanged;
        OnKeyChanged(Actor, null, Bomb);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _itemKey.onValueChanged -= OnKeyChanged;
        Inventory.onItemChanged -= OnItemChanged;
    }

    void OnKeyChanged(IDataSetContext? context, ItemKeyProvider? oldBomb, ItemKeyProvider? bomb)
    {
        Upgrades = bomb?.Upgrades();
        if (bomb is not null) OnBombChanged();
    }

    void OnItemChanged(string itemKey, int count)
    {
        if (Upgrades is not { } upgrades) return;
        if (itemKey == upgrades.UpgradeKey) OnLevelChanged();
        else if (itemKey == upgrades.CoinCost().RequiredItemKey.Key || itemKey == upgrades.CardCost().RequiredItemKey.Key) OnFundsChanged();
    }
}
