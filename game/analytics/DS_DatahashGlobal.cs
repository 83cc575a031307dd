namespace Blastrix;

/// <summary>Whether, where and with which consent the game reports events that lead to purchases.</summary>
public class DS_DatahashGlobal : DataSet<DS_DatahashGlobal>
{
    public bool IsEnabled;
    [Authored] string _productionEndPoint = "";

    public string Endpoint { get => _productionEndPoint; set => _productionEndPoint = value; }
    /// <summary>1 if the player allows advertisers to track them, otherwise 0.</summary>
    public int AdvertiserTrackingEnabled { get; set; }
    /// <summary>1 if the player allows the game to record events, otherwise 0.</summary>
    public int ApplicationTrackingEnabled { get; set; }
}

public class SOManifest_Datahash : SODataSetManifest
{
    [Authored] DSInstaller<DS_DatahashGlobal> _datahash = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [_datahash];
}
