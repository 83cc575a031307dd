/*
 * Builds one text from a number, its prefix and its suffix, and writes it to the value label. The
 * overload with a modifier name does the same and then fills the optional modifier label. The
 * attribute's name is looked up only if a label shows it or it has to join the value.
 */
namespace Blastrix;

/// <summary>Shows an attribute's value, or the bonus of a rune or skin, in a panel.</summary>
public class AttributeModificationDisplay : Component
{
    [Authored] DSVarGetter<string> _nameGetter = new();
    [Authored] Label? _modifier;
    [Authored] Label _modifiedValueText;
    [Authored] Label? _attributeNameText;
    [Authored] string _valueTextPrefix = "";
    [Authored] string _valueTextSuffix = "";
    [Authored] bool _addAttributeNameToValue;
    [Authored] bool _addAttributeNameToValueAsPrefix;

    public void SetDisplay(UpgradeKeyGetter upgradeKeyGetter, string modifier, float value)
    {
        SetDisplay(upgradeKeyGetter, value);
        _modifier?.Text = modifier;
    }

    public void SetDisplay(UpgradeKeyGetter upgradeKeyGetter, float value)
    {
        // The prefix and suffix enclose the number alone, and an attribute name is later added
        // outside them. With the prefix "+", an ordinary attribute's 120.4 becomes "+120". A bomb
        // count is cut, not rounded: 1.5 times 3 bombs shows 4.
        var text = _valueTextPrefix + Format(upgradeKeyGetter, value) + _valueTextSuffix;
        if (_attributeNameText is not null || _addAttributeNameToValue)
        {
            // The name is read from the item's own context, so this must come before Value. The
            // key has to find its item without a context.
            _nameGetter.GetDataSet(upgradeKeyGetter.GetDataSet(null)!.GetDefaultKeeperItemContext());
            var attributeName = _nameGetter.Value;
            _attributeNameText?.Text = attributeName;
            if (_addAttributeNameToValue) text = _addAttributeNameToValueAsPrefix ? $"{attributeName} {text}" : $"{text} {attributeName}";
        }
        _modifiedValueText.Text = text;
    }

    // The bomb count attribute is a multiplier, but players see the resulting number of bombs.
    static string Format(UpgradeKeyGetter attribute, float value) =>
        attribute.Equals(new UpgradeKeyGetter_BlastrixAttribute(BlastrixAttributeType.CountMultiplier))
            ? $"{(int)(value * GlobalServices.GetService<IPlayerDefaultBombService>().InitialDefaultBombCount)}"
            : value > 100 ? $"{value:F0}" : $"{value}";
}
