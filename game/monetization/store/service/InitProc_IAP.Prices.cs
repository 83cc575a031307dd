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
        (symbol = CurrencySymbols.Find(ISOCurrencySymbol).Result) is not null;
}

/// <summary>
/// The symbol of an ISO currency code; null if no region has it. It is looked up once for each code, on another thread, and only as far
/// as the first match: describing all regions is slow and takes 11 MB.
/// </summary>
static class CurrencySymbols
{
    static readonly Dictionary<string, Task<string?>> _known = [];

    public static Task<string?> Find(string code) =>
        _known.TryGetValue(code, out var search)
            ? search
            : _known[code] = Task.Run(() => LikelyRegions(code).FirstOrDefault(region => region?.ISOCurrencySymbol == code)?.CurrencySymbol);

    /// <summary>Most codes begin with that of their country. Only for the others are all cultures listed.</summary>
    static IEnumerable<RegionInfo?> LikelyRegions(string code)
    {
        if (code.Length == 3) yield return Region(code[..2]);
        foreach (var culture in CultureInfo.GetCultures(CultureTypes.SpecificCultures)) yield return Region(culture.Name);
    }

    static RegionInfo? Region(string name)
    {
        try { return new(name); }
        catch (ArgumentException) { return null; } // EU is no country, and some cultures have no region
    }
}

/// <summary>Loads what the store needs from the system, so that the first price text does not have to wait for it.</summary>
public class IAPExtEngineServicesInitProc : InitializeProcess
{
    const string UsualCurrency = "USD";

    protected override void OnProcess() => StaticUpdater.StartStaticRoutine(InitializeRoutine());

    IEnumerator InitializeRoutine()
    {
        var loading = CurrencySymbols.Find(UsualCurrency);
        while (!loading.IsCompleted) yield return null;
        TryNotifyFinished();
    }
}
