namespace Blastrix;

/// <summary>
/// Compares the save on this computer with the one in the cloud. If both have gone on from the same save, the one on which the player has
/// dug longer since then is ahead: clocks can be wrong, and an hour of digging must not lose to a later minute.
/// </summary>
public sealed class SaveComparison(DS_SyncDataSaveDates dates, float secondsDug, DateTime itemsChanged)
{
    /// <summary>The time dug is kept among the dates, as a date that long after the lowest one.</summary>
    const string DugKey = "SaveFilesDug";
    /// <summary>An upload whose answer was lost may still have arrived.</summary>
    const string SentKey = "SaveFilesSent";
    /// <summary>The last time that the player has replaced the account's save on purpose.</summary>
    const string ReplacedKey = "SaveFilesReplaced";
    /// <summary>A save in the cloud that is incomplete, and when that was seen first.</summary>
    const string CutOffKey = "SaveFilesCutOff", CutOffSinceKey = "SaveFilesCutOffSince";
    const string FetchedKey = "SaveFilesFetched";
    const string UploadKey = DS_GameCloudSync.SaveFilesUpdateTimeKey;
    const float LeastDifference = 10;
    static readonly TimeSpan _patience = TimeSpan.FromMinutes(10);

    readonly DateTime _uploaded = dates.CloudDatasetUpdateDates.GetValueOrDefault(UploadKey);
    readonly float _dugBefore = SecondsIn(dates.LocalDatasetUpdateDates);

    public bool IsInCloud => _uploaded != default;
    public float DugHere => secondsDug - _dugBefore;
    public float DugElsewhere => SecondsIn(dates.CloudDatasetUpdateDates) - _dugBefore;

    /// <summary>Whether another computer has uploaded its save since this one was last in step with the cloud.</summary>
    bool IsFromElsewhere => IsInCloud && _uploaded != LocalDate(UploadKey) && _uploaded != LocalDate(SentKey) && !IsAbandoned;

    /// <summary>The other computer has had enough time to finish its upload.</summary>
    bool IsAbandoned => _uploaded == LocalDate(CutOffKey) && Clock.UtcTime - LocalDate(CutOffSinceKey) > _patience;

    public bool IsConflict => IsFromElsewhere && DugHere > LeastDifference;

    /// <summary>Whether something has been dug, bought or sold here that no upload has taken along.</summary>
    public bool HasChangedHere => DugHere > LeastDifference || itemsChanged > LocalDate(UploadKey);

    public bool IsCloudAhead
    {
        get
        {
            if (!IsFromElsewhere || IsJustFetched) return false;
            if (dates.CloudDatasetUpdateDates.TryGetValue(ReplacedKey, out var replaced) && replaced != LocalDate(ReplacedKey)) return true;
            return Math.Abs(DugHere - DugElsewhere) > LeastDifference ? DugElsewhere > DugHere : _uploaded.IsNewerThan(itemsChanged);
        }
    }

    /// <summary>Returns what to write into the cloud's table of dates after an upload of the save as it is now.</summary>
    /// <param name="replaces">Whether the other computers must take it, however much has been dug there.</param>
    public Dictionary<string, object?> BeginUpload(bool replaces)
    {
        var now = Clock.UtcTime;
        dates.LocalDatasetUpdateDates[SentKey] = now;
        var written = new Dictionary<string, object?> { [UploadKey] = now.Ticks, [DugKey] = TimeSpan.FromSeconds(secondsDug).Ticks };
        if (replaces) written.Add(ReplacedKey, now.Ticks);
        return written;
    }

    public void EndUpload(Dictionary<string, object?> written)
    {
        foreach (var (key, ticks) in written) dates.CloudDatasetUpdateDates[key] = dates.LocalDatasetUpdateDates[key] = new((long)ticks!);
    }

    /// <summary>Even if a faulty server always claims to have a newer save, the player gets a minute between two restarts.</summary>
    bool IsJustFetched => (Clock.UtcTime - LocalDate(FetchedKey)).Duration() < TimeSpan.FromMinutes(1);

    public void NoteFetched() => dates.LocalDatasetUpdateDates[FetchedKey] = Clock.UtcTime;

    /// <summary>Half of the cloud's save belongs to another upload. Until that is complete, or given up, this one waits.</summary>
    public void NoteCutOff()
    {
        if (LocalDate(CutOffKey) == _uploaded) return;
        (dates.LocalDatasetUpdateDates[CutOffKey], dates.LocalDatasetUpdateDates[CutOffSinceKey]) = (_uploaded, Clock.UtcTime);
    }

    DateTime LocalDate(string key) => dates.LocalDatasetUpdateDates.GetValueOrDefault(key);

    static float SecondsIn(Dictionary<string, DateTime> dates) => (float)new TimeSpan(dates.GetValueOrDefault(DugKey).Ticks).TotalSeconds;
}
