using System.Text.Json;

namespace Engine;

/// <summary>A category of notifications, as listed in the system's settings.</summary>
public class NotificationChannel
{
    public string Id = "", Name = "", Description = "";
}

/// <summary>A message for the player, with the local time at which it is shown.</summary>
public sealed class GameNotification
{
    public int Id { get; set; }
    public string Title { get; set; } = "";
    public string Body { get; set; } = "";
    /// <summary>The ID of its channel.</summary>
    public string Group { get; set; } = "";
    public string LargeIcon { get; set; } = "";
    public string SmallIcon { get; set; } = "";
    public DateTime DeliveryTime { get; set; }
}

/// <summary>
/// Schedules notifications. The schedule is stored next to the saves. Nothing is shown while the game is closed; at the next start, only
/// the latest of the missed notifications is shown. If the desktop cannot show notifications, the game does.
/// </summary>
public sealed class GameNotificationsManager
{
    const string FileName = "notifications.json";
    const float SecondsBetweenChecks = 1;

    readonly List<GameNotification> _scheduled = [];
    IReadOnlyList<NotificationChannel> _channels = [];
    bool _isInitialized;
    float _nextCheck;

    static GameNotificationsManager() => Statics.OnReset(() => (ShowOnDesktop, NotShown) = (null, null));

    /// <summary>Shows a notification on the desktop and returns whether that was possible. If null, the game shows all of them.</summary>
    public static Func<GameNotification, Task<bool>>? ShowOnDesktop { get; set; }
    /// <summary>Raised when a notification is due that the desktop could not show.</summary>
    public static event Action<GameNotification>? NotShown;

    public IReadOnlyList<GameNotification> Scheduled => _scheduled;
    static string FilePath => Path.Combine(Folders.Persistent, FileName);

    public void Initialize(IReadOnlyList<NotificationChannel> withChannels)
    {
        _channels = withChannels;
        if (_isInitialized) return;
        _isInitialized = true;
        Read();
    }

    /// <summary>Returns the notification's ID, which is unique within the schedule.</summary>
    public int Schedule(GameNotification notification)
    {
        if (_channels.All(channel => channel.Id != notification.Group))
            throw new ArgumentException($"There is no notification channel \"{notification.Group}\".", nameof(notification));
        notification.Id = _scheduled.Count == 0 ? 1 : _scheduled.Max(other => other.Id) + 1;
        _scheduled.Add(notification);
        Write();
        return notification.Id;
    }

    public void CancelAll()
    {
        _scheduled.Clear();
        Write();
    }

    /// <summary>Call this every frame.</summary>
    public void Tick()
    {
        // Wait until the game can show notifications.
        if (!_isInitialized || NotShown is null || Clock.RealNow < _nextCheck) return;
        _nextCheck = Clock.RealNow + SecondsBetweenChecks;
        DeliverDue();
    }

    void DeliverDue()
    {
        GameNotification? latest = null;
        for (var i = _scheduled.Count - 1; i >= 0; i--)
        {
            var notification = _scheduled[i];
            if (notification.DeliveryTime > Clock.LocalTime) continue;
            _scheduled.RemoveAt(i);
            if (latest is null || notification.DeliveryTime > latest.DeliveryTime) latest = notification;
        }
        if (latest is null) return;
        Write();
        _ = Deliver(latest);
    }

    static async Task Deliver(GameNotification notification)
    {
        if (ShowOnDesktop is not { } show || !await show(notification)) NotShown?.Invoke(notification);
    }

    void Read()
    {
        if (!File.Exists(FilePath)) return;
        try
        {
            _scheduled.AddRange(
                JsonSerializer.Deserialize(File.ReadAllBytes(FilePath), NotificationJson.Default.ListGameNotification) ?? []);
        }
        catch (Exception error) when (error is JsonException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The planned notifications cannot be read and are dropped: {error.Message}");
        }
    }

    void Write()
    {
        try
        {
            File.WriteAllBytes(FilePath + ".tmp",
                JsonSerializer.SerializeToUtf8Bytes(_scheduled, NotificationJson.Default.ListGameNotification));
            File.Move(FilePath + ".tmp", FilePath, overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The planned notifications cannot be saved: {error.Message}");
        }
    }
}

[System.Text.Json.Serialization.JsonSerializable(typeof(List<GameNotification>))]
partial class NotificationJson : System.Text.Json.Serialization.JsonSerializerContext;
