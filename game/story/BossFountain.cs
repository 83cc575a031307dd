namespace Blastrix;

/// <summary>
/// Throws out a boss's coins as an effect only. The player is paid when the boss dies, so that nothing that happens afterwards can lose the
/// coins.
/// </summary>
public class BossFountain : ItemBlast_Fountain
{
    readonly List<ICollectableItem> _thrown = [];

    /// <summary>Call it in the frame in which the boss's death is saved.</summary>
    public void Pay()
    {
        enabled = true;
        DefaultPlayerInventory.AddItem(Setups[0].GivenItem.ItemKey, Setups[0].GivenItem.Count, saveImmediately: true);
    }

    protected override void WhenEnabled() => BrixGameStateProvider.onPlayerReleasedChanged += OnReleasedChanged;

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        BrixGameStateProvider.onPlayerReleasedChanged -= OnReleasedChanged;
        foreach (var coin in _thrown.Where(coin => !coin.IsCollected && coin.Actor.IsAlive())) Withdraw(coin.Actor);
        _thrown.Clear();
    }

    protected override void OnThrown(IActor item)
    {
        if (enabled) _thrown.Add(item.GetDataSet<ICollectableItem>());
        else Withdraw(item);
    }

    void OnReleasedChanged(bool isReleased) => enabled = false;

    static void Withdraw(IActor coin)
    {
        coin.StopIfNot();
        Objects.Destroy(coin.sceneObject);
    }
}
