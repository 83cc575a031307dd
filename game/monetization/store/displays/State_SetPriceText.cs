namespace Blastrix;

/// <summary>Shows a product's price in labels. They keep their text while the price is unknown.</summary>
public class State_SetPriceText : MonoStateComponent
{
    [Authored] ReturnEventField<string, LocalPriceInfo> _getPriceText = new();
    [Authored] bool _getItemKeyFromDataset = true;
    [Authored] DSVarGetter<ItemKeyProvider> _itemKey = new();
    [Authored] ItemKeyProvider? _itemKeyProvider;
    /// <summary>Whether the currency symbol has separate labels.</summary>
    [Authored] bool _priceAndCurrencySymbolSeperated;
    /// <summary>Whether the symbol comes after the number.</summary>
    [Authored] bool _priceTextInTheEnd;
    [Authored] List<Label> _priceTexts = [];
    [Authored] List<Label> _currencyTexts = [];
    /// <summary>Rounds up high prices, and those in the listed currencies, to integers.</summary>
    [Authored] bool _ignoreDecimalPlaces;
    [Authored] int _minValueToIgnoreDecimal = 100;
    [Authored] List<string> _currencyISOToIgnoreDecimal = [];
    [Authored] string _prefix = "";
    [Authored] string _suffix = "";

    public ItemKeyProvider? ItemKey => _getItemKeyFromDataset ? _itemKey.Value : _itemKeyProvider;

    protected override void OnGetData()
    {
        base.OnGetData();
        if (_getItemKeyFromDataset) _itemKey.GetDataSet(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Refresh();
        if (!_getItemKeyFromDataset) return;
        _itemKey.onValueChanged += ItemKeyChanged;
        UntilExit(() => _itemKey.onValueChanged -= ItemKeyChanged);
    }

    public bool TryGetPriceInfo(out LocalPriceInfo info)
    {
        info = ItemKey is { } item ? PriceOf(item) : default;
        return info.IsLocalPriceSet;
    }

    public virtual void SetTextFor(LocalPriceInfo info) => Write(info, _priceTexts, _currencyTexts, _prefix, _suffix);

    public string FormatPrice(decimal price, string? currencyIsoCode) =>
        (!IsPriceInteger(price, currencyIsoCode) ? price : IsWholeDecimal(price) ? Math.Round(price) : Math.Ceiling(price))
            .ToString("0.##");

    protected LocalPriceInfo PriceOf(ItemKeyProvider item) => _getPriceText.Raise(Actor, item.GetDataSet<DS_IAPItem>().ProductID);

    protected void Write(LocalPriceInfo info, List<Label> priceTexts, List<Label> currencyTexts, string prefix, string suffix)
    {
        var (price, symbol) = (FormatPrice(info.LocalPrice, info.LocalCurrencyIsoCode), info.LocalCurrencySymbol ?? "");
        if (!_priceAndCurrencySymbolSeperated) price = _priceTextInTheEnd ? price + symbol : symbol + price;
        else
            foreach (var label in currencyTexts) label.Text = symbol;
        foreach (var label in priceTexts) label.Text = prefix + price + suffix;
    }

    void ItemKeyChanged(IDataSetContext? context, ItemKeyProvider oldKey, ItemKeyProvider newKey) => Refresh();

    void Refresh()
    {
        if (TryGetPriceInfo(out var info)) SetTextFor(info);
    }

    bool IsPriceInteger(decimal price, string? currencyIsoCode) =>
        _ignoreDecimalPlaces && (price > _minValueToIgnoreDecimal || _currencyISOToIgnoreDecimal.Contains(currencyIsoCode!));

    static bool IsWholeDecimal(decimal value) => value % 1 < 0.001m;
}

/// <summary>Also shows the price before the discount, rounded up to a common ending such as .99.</summary>
public class State_SetDiscountedPriceText : State_SetPriceText
{
    /// <summary>A fraction below 1: 0.5 is half price.</summary>
    [Authored] float _discountPercentage;
    [Authored] List<Label> _discountPriceTexts = [];
    [Authored] List<Label> _discountCurrencyTexts = [];
    [Authored] List<float> _snappedCurrencyRemainders = [0.49f, 0.99f];
    [Authored] string _discountedTextPrefix = "";
    [Authored] string _discountedTextSuffix = "";

    protected virtual float DiscountPercentage => _discountPercentage;

    public override void SetTextFor(LocalPriceInfo info)
    {
        base.SetTextFor(info);
        if (DiscountPercentage >= 1) return;
        var before = info.LocalPrice / (1 - (decimal)DiscountPercentage);
        var cents = before % 1;
        var ending = _snappedCurrencyRemainders.Select(remainder => (decimal)remainder)
            .FirstOrDefault(remainder => cents < remainder, cents);
        Write(info with { LocalPrice = before - cents + ending }, _discountPriceTexts, _discountCurrencyTexts, _discountedTextPrefix,
            _discountedTextSuffix);
    }
}

/// <summary>Shows a product's formatted price whenever its object is enabled.</summary>
[Toolkit]
public class OnEnableUpdatePriceText : Component
{
    [Authored] Label _text;
    [Authored] ItemKeyProvider _itemKey;
    [Authored] ReturnEventField<string, string> _getPriceEvent = new();

    protected override void WhenEnabled() => _text.Text = _getPriceEvent.Raise(null, _itemKey.GetDataSet<DS_IAPItem>().ProductID) ?? "";
}
