using System.Globalization;

namespace Blastrix;

// Prices: those of the store while it is connected, otherwise the last known ones.
public partial class InitProc_IAP
{
    [Authored] ReturnEventField<string, LocalPriceInfo> _getPriceStringEvent = new();

    public LocalPriceInfo GetProductPriceString(string productID)
    {
        if (!IsConnected || !_productDictionary.TryGetValue(productID, out var product))
            return Saved.LatestFetchedPrices.GetValueOrDefault(productID);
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
/// Finds the symbol of an ISO currency code; null if no region uses it. Each code is looked up once, on another thread, and only until the
/// first match, because reading all regions is slow and takes 11 MB.
/// </summary>
static class CurrencySymbols
{
    static readonly Dictionary<string, Task<string?>> _known = [];

    public static Task<string?> Find(string code) =>
        _known.TryGetValue(code, out var search)
            ? search
            : _known[code] =
                Task.Run(() => LikelyRegions(code).FirstOrDefault(region => region?.ISOCurrencySymbol == code)?.CurrencySymbol);

    /// <summary>Most codes start with that of their country. All cultures are only checked for the others.</summary>
    static IEnumerable<RegionInfo?> LikelyRegions(string code)
    {
        if (code.Length == 3) yield return Region(code[..2]);
        foreach (var culture in CultureInfo.GetCultures(CultureTypes.SpecificCultures)) yield return Region(culture.Name);
    }

    static RegionInfo? Region(string name)
    {
        try { return new(name); }
        catch (ArgumentException) { return null; } // EU is not a country, and some cultures have no region
    }
}

/// <summary>Loads the system data that the store needs, so that the first price is displayed without a delay.</summary>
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
