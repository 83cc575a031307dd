namespace Blastrix;

/// <summary>A challenge with its simulated opponents. The names of the authored fields are part of the save format.</summary>
public class CollectChallengeData
{
    // In local time.
    [Authored] DateTime _startTime;
    [Authored] DateTime _endTime;
    [Authored] string _instanceID = "";
    /// <summary>The strongest first.</summary>
    public List<CollectChallengeBotData> Bots = [];
    /// <summary>The IDs of all players in their final order; empty until the challenge is complete.</summary>
    public List<string> OnChallengeCompletedPlayerSortedIDList = [];
    /// <summary>The user's score.</summary>
    public float Score;

    public CollectChallengeData() { }
    public CollectChallengeData(DateTime startTime, DateTime endTime, List<CollectChallengeBotData> bots, string instanceID) =>
        (_startTime, _endTime, Bots, _instanceID) = (startTime, endTime, bots, instanceID);

    public DateTime StartTime { get => _startTime; set => _startTime = value; }
    public DateTime EndTime { get => _endTime; set => _endTime = value; }
    public string InstanceID { get => _instanceID; set => _instanceID = value; }
    public bool IsCompleted => OnChallengeCompletedPlayerSortedIDList.Count > 0;

    public string GetInstanceID() => _instanceID;
    public bool IsTimeOver(DateTime now) => now > _endTime;
    /// <summary>Negative after the end.</summary>
    public TimeSpan GetTimeLeft(DateTime now) => _endTime - now;
    public TimeSpan GetDuration() => _endTime - _startTime;
    /// <summary>Returns the share of the time that has passed.</summary>
    public float GetTimeMovement01(DateTime now) => (float)(1 - GetTimeLeft(now).TotalSeconds / GetDuration().TotalSeconds);

    /// <summary>Moves the challenge so that this share of its new duration has passed.</summary>
    public void ShiftDate(float timeMovement01, float durationInHours)
    {
        var passed = TimeSpan.FromHours(durationInHours * timeMovement01);
        _startTime = Clock.LocalTime - passed;
        _endTime = _startTime.AddHours(durationInHours);
        foreach (var bot in Bots) bot.LastUpdatedTimeDifference = Math.Min(bot.LastUpdatedTimeDifference, (int)passed.TotalMinutes);
    }
}

/// <summary>A simulated opponent.</summary>
public class CollectChallengeBotData
{
    [Authored] string _id = "";
    /// <summary>From 50 to 100 percent. It scales the minimum score.</summary>
    public int Power;
    /// <summary>The minute of the challenge in which the score last changed.</summary>
    public float LastUpdatedTimeDifference;
    [Authored] float _botScore;

    /// <summary>Raised with the old and the new ID.</summary>
    public event Action<CollectChallengeBotData, string, string>? onIDChanged;
    public event Action<float, float>? onBotScoreChanged;

    /// <summary>The ID of a player in the player database.</summary>
    public string ID
    {
        get => _id;
        set
        {
            var old = _id;
            _id = value;
            if (old != value) onIDChanged?.Invoke(this, old, value);
        }
    }

    public float BotScore
    {
        get => _botScore;
        set
        {
            var old = _botScore;
            _botScore = value;
            if (!old.IsApproximately(value)) onBotScoreChanged?.Invoke(old, value);
        }
    }
}

/// <summary>Requests a new challenge. Without opponents, they are generated.</summary>
public record struct NewCollectChallengeRequest(List<CollectChallengeBotData>? PredefinedBots);

/// <summary>What has happened to the challenge. One of the values is true.</summary>
public record struct CollectChallengeNotification(bool IsStarted = false, bool IsWon = false, bool IsLost = false);
