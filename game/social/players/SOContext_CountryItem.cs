namespace Blastrix;

public class DS_CountryItem : DataSet
{
    public LoadableReferenceHandlerSprite Flag = new();
    public string CountryName = "";
    /// <summary>The two-letter code of the region according to ISO 3166.</summary>
    public string CountryID = "";
}

/// <summary>A country that players can come from.</summary>
public class SOContext_CountryItem : ItemKeyProviderDataSetContext, ILoaded
{
    [Authored] DSInstaller<DS_CountryItem> _country = new();

    void ILoaded.WhenLoaded() => Set();

    public override IDataSetInstaller[] GetInstallers() => [_country];

    /// <summary>Adds the country's name to the item's key, after its type.</summary>
    public void Set()
    {
        if (KeyWordInfos.Count > 1) KeyWordInfos[1] = KeyWordInfos[1] with { StringValue = _country.DataSet!.CountryName };
    }
}
