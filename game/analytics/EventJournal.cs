using System.Buffers;
using System.Text.Json;

namespace Blastrix;

/// <summary>
/// Writes all analytics events to a file on this computer, one JSON object per line. Without the player's consent it writes nothing, and
/// when the player withdraws it, the file is deleted.
/// </summary>
public sealed class EventJournal : IAnalytics, IDesignAnalytics, IAttribution
{
    /// <summary>In bytes, for all files together.</summary>
    public const int Limit = 10 << 20;

    static EventJournal? _current;

    readonly JournalFile _file = new(FilePath, Limit);
    readonly SortedDictionary<string, string> _properties = [];
    readonly Utf8JsonWriter _json = new(Stream.Null, new() { SkipValidation = true });
    DateTime _lastEvent;
    bool _hasWrittenStart;

    static EventJournal()
    {
        Loop.Add(Phase.End, static () => _current?._file.Tick());
        App.Persisting += static () => _current?._file.Flush();
        Statics.OnReset(static () =>
        {
            _current?._file.Flush();
            _current = null;
        });
    }

    EventJournal() { }

    public static string FilePath => Path.Combine(Folders.Persistent, "events.jsonl");

    public TimeSpan SessionTimeout { get; set; } = TimeSpan.MaxValue;
    public bool HasBegun { get; private set; }

    static bool HasConsent => DataSetRegistry<DS_UserConsent_Persistent>.TryGetGlobalData() is { AnalyticsConsentGranted: true };

    /// <summary>Makes a journal in the save folder the recorder of all analytics events.</summary>
    public static void Install()
    {
        _current?._file.Flush();
        var journal = _current = new();
        GlobalServices.RegisterService<IAnalytics>(journal);
        GlobalServices.RegisterService<IDesignAnalytics>(journal);
        GlobalServices.RegisterService<IAttribution>(journal);
    }

    /// <summary>Returns the files with all events so far, from the oldest to the latest.</summary>
    public static string[] FilesSoFar()
    {
        if (_current is null) return [];
        _current._file.Flush();
        return [.. _current._file.Files];
    }

    public void Begin()
    {
        if (HasBegun) return;
        HasBegun = true;
        _lastEvent = Clock.UtcTime;
        if (DataSetRegistry<DS_UserConsent>.TryGetGlobalData() is { } consent) consent.OnUserConsentFlowClosed += FollowConsent;
        FollowConsent();
    }

    void FollowConsent()
    {
        if (!HasConsent) _file.Delete();
        else if (!_hasWrittenStart) Write("start");
        _hasWrittenStart = HasConsent;
    }

    public void SetProperty(string name, string value) => _properties[name] = value;

    public void Write(string happening, params ReadOnlySpan<(string Name, object Value)> details) => Record("event", happening, details);

    public void SendDesign(string name) => Record("design", name);
    public void SendProgression(ProgressionStatus status, string progression) => Record("progression", $"{status}:{progression}");
    public void SendAd(AdAction action, AdKind kind, string network, string placement) =>
        Record("ad", $"{action}:{kind}", ("network", network), ("placement", placement));

    public void SendPurchase(BusinessEvent purchase) => Record("purchase", $"{purchase.ItemType}:{purchase.ItemId}",
        ("currency", purchase.Currency), ("amount", purchase.Amount), ("cart", purchase.CartType));

    public void Track(AttributionEvent happening)
    {
        var details = new List<(string, object)>();
        if (happening.Revenue is { } revenue) details.Add(("revenue", revenue));
        if (happening.Currency is { } currency) details.Add(("currency", currency));
        if (happening.TransactionId is { } transaction) details.Add(("transaction", transaction));
        foreach (var (name, value) in happening.Parameters) details.Add((name, value));
        Record("attribution", happening.Token, [.. details]);
    }

    public void TrackSubscription(SubscriptionEvent subscription) => Record("attribution", "Subscription:" + subscription.ProductId,
        ("price", subscription.Price), ("currency", subscription.Currency), ("order", subscription.OrderId));

    public void TrackAdRevenue(AdRevenueEvent revenue) => Record("attribution", "AdRevenue:" + revenue.Network,
        ("source", revenue.Source), ("revenue", revenue.Revenue), ("currency", revenue.Currency), ("unit", revenue.Unit),
        ("placement", revenue.Placement));

    void Record(string kind, string happening, params ReadOnlySpan<(string Name, object Value)> details)
    {
        if (!HasConsent) return;
        var now = Clock.UtcTime;
        var isNewSession = now - _lastEvent > SessionTimeout;
        _lastEvent = now;
        if (isNewSession) Write("session");

        _json.Reset(_file.Lines);
        _json.WriteStartObject();
        _json.WriteString("time", now);
        _json.WriteString("kind", kind);
        _json.WriteString("event", happening);
        WriteProgress();
        foreach (var (name, value) in _properties) _json.WriteString(name, value);
        if (details.Length > 0)
        {
            _json.WriteStartObject("details");
            foreach (var (name, value) in details) WriteDetail(name, value);
            _json.WriteEndObject();
        }
        _json.WriteEndObject();
        _json.Flush();
        _file.Lines.Write("\n"u8);
    }

    /// <summary>How far the player is at this moment. Omitted while the game still loads it.</summary>
    void WriteProgress()
    {
        if (DataSetRegistry<DS_PlayerExpGlobalPersistent>.TryGetGlobalData() is { } experience)
            _json.WriteNumber("level", experience.PlayerLevel);
        if (DataSetRegistry<InventoryData>.TryGetGlobalData() is { } inventory
            && DataSetRegistry<DS_BlastrixCurrencyProvider>.TryGetGlobalData() is { } currencies)
            _json.WriteNumber("coins", inventory.GetItemCount(currencies.Coin.Key));
        if (DataSetRegistry<ICoreApplicationPersistentDataSet>.TryGetGlobalData() is { } application)
            _json.WriteNumber("seconds", Math.Round(application.ApplicationPlayDuration, 1));
    }

    void WriteDetail(string name, object value)
    {
        switch (value)
        {
            case int number: _json.WriteNumber(name, number); break;
            case double number: _json.WriteNumber(name, number); break;
            case float number: _json.WriteNumber(name, number); break;
            case bool flag: _json.WriteBoolean(name, flag); break;
            default: _json.WriteString(name, value.ToString()); break;
        }
    }
}
