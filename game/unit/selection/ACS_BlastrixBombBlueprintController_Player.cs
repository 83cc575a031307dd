namespace Blastrix;

/// <summary>Provides the player's bombs. A default bomb is paid for in its own currency as long as the player has any.</summary>
public class ACS_BlastrixBombBlueprintController_Player : ACS_BlastrixBombBlueprintController
{
    [Authored] ItemKeyProvider _defaultBombCurrency;
    DS_DefaultBombProvider? _defaultBombProvider;

    public override void OnServiceBegin()
    {
        base.OnServiceBegin();
        OnProviderChanged(null, null, Blastrix.DefaultBombProvider);
        Blastrix.onDefaultBombProviderKeyChanged += OnProviderChanged;
    }

    public override void OnServiceStop()
    {
        base.OnServiceStop();
        Blastrix.onDefaultBombProviderKeyChanged -= OnProviderChanged;
    }

    public override bool HasAnother(ItemKeyProvider itemKey) =>
        base.HasAnother(itemKey) || itemKey == Blastrix.DefaultBomb && Inventory.GetItemCount(_defaultBombCurrency) > 0;

    protected override bool TryConsume(ItemKeyProvider itemKey)
    {
        if (itemKey != Blastrix.DefaultBomb || IsFree(itemKey)) return base.TryConsume(itemKey);
        var currency = Inventory.GetItemCount(_defaultBombCurrency);
        if (currency <= 0) return base.TryConsume(itemKey);
        // The last bomb may cost less, if there is not enough left.
        Inventory.RemoveItem(_defaultBombCurrency, Math.Min(Price, currency), saveImmediately: false);
        return true;
    }

    int Price => _defaultBombProvider is { DefaultBombCount: > 0 and var stock } ? 100 / stock : 0;

    void OnProviderChanged(IDataSetContext? unit, ItemKeyProvider? old, ItemKeyProvider? provider) =>
        _defaultBombProvider = provider?.GetDataSet<DS_DefaultBombProvider>();
}

public static class PlayerBombBlastrixUtility
{
    /// <summary>Converts an amount of the default bomb's currency to a number of bombs.</summary>
    public static int ConvertDefaultBombCurrency(int defaultBombCurrencyCount) =>
        BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBombProvider!.GetDataSet<DS_DefaultBombProvider>()
            .GetDefaultBombCurrencyConversion(defaultBombCurrencyCount);

    /// <summary>Returns the count that the player sees: for the currency of default bombs, the number of bombs that it is worth.</summary>
    public static int ShownCount(this ItemKeyProviderCountPack reward) =>
        reward.ItemKey == DS_BlastrixCurrencyProvider.DefaultBombKey ? ConvertDefaultBombCurrency(reward.Count) : reward.Count;

    /// <summary>Returns the player's count of a bomb. For the default bomb, includes those that its currency can pay for.</summary>
    public static int CountWithCurrency(IInventory inventory, ItemKeyProvider bomb) => inventory.GetItemCount(bomb)
        + (bomb == BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb
        ? ConvertDefaultBombCurrency(inventory.GetItemCount(DS_BlastrixCurrencyProvider.DefaultBombKey)) : 0);

    /// <summary>Special bombs that have just been selected are too valuable to be fired automatically.</summary>
    public static void StopAutoFireWith(ItemKeyProvider bomb)
    {
        if (bomb == BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb) return;
        var player = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<DS_PlayerBlastrix>();
        if (player.ExplodeInputState == PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput)
            player.ExplodeInputState = PlayerBlastrixExplodeInputState.ExplodeOnInputRelease;
    }
}
