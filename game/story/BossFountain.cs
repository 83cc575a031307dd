namespace Blastrix;

/// <summary>
/// Throws a boss's coins. A boss dies only once, so what has not been thrown or picked up when the run ends or the chamber falls asleep
/// goes straight to the player.
/// </summary>
public class BossFountain : ItemBlast_Fountain
{
    readonly List<ICollectableItem> thrown = [];
    bool isOwing;

    /// <summary>From here on the coins are the player's, whether or not the blast is ever started.</summary>
    public void Promise() => (isOwing, enabled) = (true, true);

    protected override void WhenEnabled() => BrixGameStateProvider.onPlayerReleasedChanged += OnReleasedChanged;
    protected override void WhenQuitting() => PayTheRest();

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        BrixGameStateProvider.onPlayerReleasedChanged -= OnReleasedChanged;
        PayTheRest();
    }

    protected override void OnThrown(IActor item)
    {
        if (isOwing) thrown.Add(item.GetDataSet<ICollectableItem>());
        else Withdraw(item);
    }

    void OnReleasedChanged(bool isReleased) => enabled = false;

    void PayTheRest()
    {
        if (!isOwing) return;
        (isOwing, enabled) = (false, false);
        var coins = Setups[0].GivenItem;
        var rest = coins.Count - thrown.Where(coin => coin.IsCollected).Sum(coin => coin.GivenCountPack.Count);
        foreach (var coin in thrown.Where(coin => !coin.IsCollected && coin.Actor.IsAlive())) Withdraw(coin.Actor);
        thrown.Clear();
        DefaultPlayerInventory.AddItem(coins.ItemKey, rest, saveImmediately: true);
    }

    static void Withdraw(IActor coin)
    {
        coin.StopIfNot();
        Objects.Destroy(coin.sceneObject);
    }
}
