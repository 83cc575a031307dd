namespace Blastrix;

/// <summary>Whether, where and with whose permission the game reports what leads to purchases.</summary>
public class DS_DatahashGlobal : DataSet<DS_DatahashGlobal>
{
    public bool IsEnabled;
    [Authored] string _productionEndPoint = "";

    public string Endpoint { get => _productionEndPoint; set => _productionEndPoint = value; }
    /// <summary>1 if the player may be recognised by advertisers, else 0.</summary>
    public int AdvertiserTrackingEnabled { get; set; }
    /// <summary>1 if the player lets the game take notes, else 0.</summary>
    public int ApplicationTrackingEnabled { get; set; }
}

public class SOManifest_Datahash : SODataSetManifest
{
    [Authored] DSInstaller<DS_DatahashGlobal> _datahash = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [_datahash];
}
