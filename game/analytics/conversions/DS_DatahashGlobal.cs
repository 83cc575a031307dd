using System.Net;

namespace Blastrix;

/// <summary>Whether and where the game reports conversions, and what identifies the player there. The values are not saved.</summary>
public class DS_DatahashGlobal : DataSet<DS_DatahashGlobal>
{
    public bool IsEnabled;
    /// <summary>For development: keeps all messages as if there was no connection.</summary>
    public bool IsTestingOffline;
    [Authored] string _productionEndPoint = "";

    public string Endpoint { get => _productionEndPoint; set => _productionEndPoint = value; }
    /// <summary>The address of a service that answers with the caller's IP address; empty for none.</summary>
    public string IpService { get; set; } = "";
    public string UserId { get; set; } = "";
    // SHA-256 hashes.
    public string HashedEmail { get; set; } = "";
    public string HashedPhone { get; set; } = "";
    public string HashedFirstName { get; set; } = "";
    public string HashedLastName { get; set; } = "";

    public string MobileAdId { get; set; } = "";
    public string Idfv { get; set; } = "";
    public string ExternalId { get; set; } = "";
    public string IpAddress { get; set; } = "";
    public string UserAgent { get; set; } = "";
    /// <summary>1 if the player allows advertisers to track them, otherwise 0.</summary>
    public int AdvertiserTrackingEnabled { get; set; }
    /// <summary>1 if the player allows the game to record events, otherwise 0. Without it, nothing is sent.</summary>
    public int ApplicationTrackingEnabled { get; set; }

    /// <summary>Data about the player must only be sent over an encrypted connection, or to this computer, for trying it out.</summary>
    public static bool IsSafe(string address) => Uri.TryCreate(address, UriKind.Absolute, out var uri)
        && (uri.Scheme == Uri.UriSchemeHttps
            || uri.Scheme == Uri.UriSchemeHttp && IPAddress.TryParse(uri.Host, out var host) && IPAddress.IsLoopback(host));
}

/// <summary>The messages that have not been delivered yet, in the order in which they were written. Each change is saved at once.</summary>
public class DS_DatahashGlobalPersistent : DataSet<DS_DatahashGlobalPersistent>
{
    /// <summary>The oldest messages are dropped when there are more.</summary>
    const int Most = 500;

    public List<CachedDatahashEvent> CachedEvents = [];
    /// <summary>Identifies this computer; empty until it is needed.</summary>
    public string AnonymousId = "";

    public void AddCachedEvent(CachedDatahashEvent cached)
    {
        if (CachedEvents.Count >= Most)
        {
            Log.Warning($"[DatahashCAPI] More than {Most} messages are waiting. The oldest one is dropped.");
            CachedEvents.RemoveAt(0);
        }
        CachedEvents.Add(cached);
        SaveData(null);
    }

    public void RemoveCachedEvent(CachedDatahashEvent cached)
    {
        if (CachedEvents.Remove(cached)) SaveData(null);
    }

    /// <summary>Deletes everything about the player.</summary>
    public void Clear()
    {
        if (CachedEvents.Count == 0 && AnonymousId.Length == 0) return;
        CachedEvents.Clear();
        AnonymousId = "";
        SaveData(null);
    }

    public string GenerateOrGetAnonymousID()
    {
        if (AnonymousId.Length > 0) return AnonymousId;
        AnonymousId = Guid.NewGuid().ToString();
        SaveData(null);
        return AnonymousId;
    }
}

public class CachedDatahashEvent
{
    /// <summary>The complete message.</summary>
    public string JsonPayload = "";
    public string Endpoint = "";
    /// <summary>Whether a call with it is under way, so that it is not sent twice.</summary>
    [RunTime] public bool IsBeingSent;
}

public class SOManifest_Datahash : SODataSetManifest
{
    [Authored] DSInstaller<DS_DatahashGlobal> _datahash = new();
    [Authored] DSInstaller<DS_DatahashGlobalPersistent> _datahashPersistent = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        _datahashPersistent.DataSet = new();
        return [_datahash, _datahashPersistent];
    }

    protected override void OnAfterInstallData(IDataSetContext? context)
    {
        base.OnAfterInstallData(context);
        _datahashPersistent.DataSet = DS_DatahashGlobalPersistent.GlobalSingle;
    }
}
