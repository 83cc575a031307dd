using System.Globalization;

namespace Blastrix;

// Prices: the store's while it is connected, otherwise the last ones seen.
public partial class InitProc_IAP
{
    [Authored] ReturnEventField<string, LocalPriceInfo> _getPriceStringEvent = new();

    public LocalPriceInfo GetProductPriceString(string productID)
    {
        if (!IsConnected || !_productDictionary.TryGetValue(productID, out var product)) return Saved.LatestFetchedPrices.GetValueOrDefault(productID);
        return Saved.LatestFetchedPrices[productID] = new()
        {
            LocalPrice = product.Price,
            LocalCurrencyIsoCode = product.CurrencyCode,
            LocalCurrencySymbol = TryGetCurrencySymbol(product.CurrencyCode, out var symbol) ? symbol : "",
            LocalCurrencyString = product.PriceText,
            IsLocalPriceSet = true,
        };
    }

    public static bool TryGetCurrencySymbol(string ISOCurrencySymbol, [NotNullWhen(true)] out string? symbol) =>
        CurrencySymbols.Load().Result.TryGetValue(ISOCurrencySymbol, out symbol);
}

/// <summary>The symbol of each ISO currency code. Walking all cultures is slow, so it is done once, on another thread.</summary>
static class CurrencySymbols
{
    static Task<Dictionary<string, string>>? table;

    public static Task<Dictionary<string, string>> Load() => table ??= Task.Run(() =>
    {
        Dictionary<string, string> symbols = [];
        foreach (var culture in CultureInfo.GetCultures(CultureTypes.SpecificCultures))
            try
            {
                var region = new RegionInfo(culture.Name);
                symbols.TryAdd(region.ISOCurrencySymbol, region.CurrencySymbol);
            }
            catch (ArgumentException) { } // a culture without a region
        return symbols;
    });
}

/// <summary>Loads what the store needs from the system, so that the first price text does not have to wait for it.</summary>
public class IAPExtEngineServicesInitProc : InitializeProcess
{
    protected override void OnProcess() => StaticUpdater.StartStaticRoutine(InitializeRoutine());

    IEnumerator InitializeRoutine()
    {
        var loading = CurrencySymbols.Load();
        while (!loading.IsCompleted) yield return null;
        TryNotifyFinished();
    }
}
