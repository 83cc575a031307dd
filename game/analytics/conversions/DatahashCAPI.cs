using System.Net;
using System.Security.Cryptography;
using System.Text;

namespace Blastrix;

/// <summary>
/// Reports conversions, such as purchases, to the configured service. Messages that could not be delivered are saved and sent again later,
/// in their order.
/// </summary>
public class DatahashCAPI : NonPersistentSingleton<DatahashCAPI>
{
    enum Delivery { Delivered, Refused, Failed }

    static readonly Random _sysRng = new();
    // Created by the first message, because it loads megabytes of network code. A redirect could lead to an unsafe address.
    internal static readonly Lazy<HttpClient> Client =
        new(() => new(new SocketsHttpHandler { AllowAutoRedirect = false, UseCookies = false }) { Timeout = TimeSpan.FromSeconds(2) });

    readonly CancellationTokenSource _end = new();
    bool _isFlushingCache;

    static DS_DatahashGlobal Settings => DS_DatahashGlobal.GlobalSingle;
    static DS_DatahashGlobalPersistent Cache => DS_DatahashGlobalPersistent.GlobalSingle;
    static bool IsAllowed => Settings is { IsEnabled: true, ApplicationTrackingEnabled: 1 };
    static bool IsOffline => !Device.IsReachable || Settings.IpAddress.Length == 0 || Settings.IsTestingOffline;

    public static void Track(string eventName, DatahashEventProperties? props = null, string? eventId = null)
    {
        if (IsAllowed) SendEventAsync(eventName, props, eventId).Forget();
    }

    public static void TrackLevelComplete(DatahashEventProperties props) => Track("level_complete", props);
    public static void TrackAdView(DatahashEventProperties props) => Track("ad_view", props);

    public static void TrackPurchase(string transactionId, float value, string currency, DatahashEventProperties? props = null)
    {
        props ??= new();
        (props.transactionId, props.value, props.currency) = (transactionId, value, currency);
        Track("purchase", props, transactionId);
    }

    public static string HashSHA256(string input) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(input)));
    public static string NormalizeEmail(string email) => email.Trim().ToLowerInvariant();
    public static string NormalizePhone(string phone) => string.Concat(phone.Where(char.IsAsciiDigit)).TrimStart('0');

    protected override void OnInitialize() => MonitorConnection(_end.Token).Forget(this);

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        _end.Cancel();
    }

    static async Task SendEventAsync(string eventName, DatahashEventProperties? props, string? eventId)
    {
        try
        {
            if (string.IsNullOrEmpty(eventId)) eventId = NewEventId();
            var message = new CachedDatahashEvent
            {
                JsonPayload = DatahashMessage.Write(eventName, eventId, Cache.GenerateOrGetAnonymousID(), props, Settings),
                Endpoint = Settings.Endpoint,
            };
            // Save it first, so that it survives if the game is closed while it is being sent.
            Cache.AddCachedEvent(message);
            if (IsOffline) return;
            await SendCachedEvent(message, message.JsonPayload, eventName);
        }
        catch (Exception error) { Log.Warning($"[DatahashCAPI] Exception sending '{eventName}': {error.Message}"); }
    }

    static string NewEventId() =>
        $"{new DateTimeOffset(Clock.UtcTime).ToUnixTimeSeconds()}_{(long)(_sysRng.NextDouble() * 9999999999):D10}";

    /// <summary>Returns false if the message must be sent again. Otherwise, it is removed.</summary>
    static async Task<bool> SendCachedEvent(CachedDatahashEvent message, string body, string label)
    {
        message.IsBeingSent = true;
        var delivery = await SendPayloadAsync(body, message.Endpoint, label);
        message.IsBeingSent = false;
        // Remove it only now, so that it is not lost if the game is closed meanwhile.
        if (delivery != Delivery.Failed) Cache.RemoveCachedEvent(message);
        return delivery != Delivery.Failed;
    }

    static async Task<Delivery> SendPayloadAsync(string body, string endpoint, string label)
    {
        if (!DS_DatahashGlobal.IsSafe(endpoint)) return Refused("the address is not secure");
        try
        {
            using var response =
                await Task.Run(() => Client.Value.PostAsync(endpoint, new StringContent(body, Encoding.UTF8, "application/json")));
            if (response.IsSuccessStatusCode) return Delivery.Delivered;
            var error = $"{(int)response.StatusCode} {response.ReasonPhrase}";
            // The service would refuse the same message again, and the others would never be sent.
            if ((int)response.StatusCode is >= 400 and < 500
                && response.StatusCode is not (HttpStatusCode.RequestTimeout or HttpStatusCode.TooManyRequests)) return Refused(error);
            Log.Warning($"[DatahashCAPI] Request failed for '{label}': {error}");
        }
        catch (Exception error) { Log.Warning($"[DatahashCAPI] Exception sending '{label}': {error.Message}"); }
        return Delivery.Failed;

        Delivery Refused(string reason)
        {
            Log.Warning($"[DatahashCAPI] '{label}' is dropped, because it was refused: {reason}");
            return Delivery.Refused;
        }
    }

    async Task MonitorConnection(CancellationToken end)
    {
        for (var wasOffline = true; ;)
        {
            await Wait.Seconds(5).For(end);
            if (!IsAllowed) continue;
            var isOffline = IsOffline;
            if (wasOffline && !isOffline) await FlushCachedEventsAsync(end);
            wasOffline = isOffline;
        }
    }

    async Task FlushCachedEventsAsync(CancellationToken end)
    {
        if (_isFlushingCache) return;
        _isFlushingCache = true;
        try
        {
            while (!end.IsCancellationRequested && IsAllowed && !IsOffline
                && Cache.CachedEvents.Find(message => !message.IsBeingSent) is { } next)
                if (!await SendCachedEvent(next, DatahashMessage.Renew(next.JsonPayload), "cached")) return;
        }
        finally { _isFlushingCache = false; }
    }
}
