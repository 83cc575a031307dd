namespace Blastrix;

/// <summary>Sends the game's design events. With the flag, an event ends with the current level.</summary>
public interface IBlastrixGAEventSender
{
    void SendSpecialEvent(string parameter1, bool sendLevel);
    void SendSpecialEvent(string parameter1, string parameter2, bool sendLevel);
    void SendSpecialEvent(string parameter1, string parameter2, string parameter3, bool sendLevel);
    void SendSpecialEvent(string parameter1, string parameter2, string parameter3, string parameter4, bool sendLevel);
    void SendSpecialEvent(string eventName, string parameter1, string parameter2, string parameter3, string parameter4);
    string GetDayText();
    void SendLevelCompleteEvent(int level);
    void SendLevelStartEvent(int level);
    /// <summary>The play time in tens of seconds.</summary>
    string GetPlayTimeText();
    /// <summary>The game does not record the flow of currencies, so this does nothing.</summary>
    void SendResourceEvent(bool isSource, string currency, float amount, string itemType, string itemId);
    int SimplifyCount(int count);
}

public class BlastrixGAEventSender : AwakeMonoService<IBlastrixGAEventSender, ICoreApplicationPersistentDataSet>, IBlastrixGAEventSender
{
    protected override IBlastrixGAEventSender Service => this;

    string LevelText => $"Level{SimplifyCount(GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelCount):D3}";

    public override void OnServiceBegin() { }
    public override void OnServiceStop() { }

    public void SendSpecialEvent(string parameter1, bool sendLevel)
    {
        if (sendLevel) GAEventSender.Instance?.SendSpecialEvent(parameter1, LevelText, false);
        else GAEventSender.Instance?.SendSpecialEvent(parameter1, false);
    }

    public void SendSpecialEvent(string parameter1, string parameter2, bool sendLevel)
    {
        if (sendLevel) GAEventSender.Instance?.SendSpecialEvent(parameter1, parameter2, LevelText, false);
        else GAEventSender.Instance?.SendSpecialEvent(parameter1, parameter2, false);
    }

    public void SendSpecialEvent(string parameter1, string parameter2, string parameter3, bool sendLevel)
    {
        if (sendLevel) GAEventSender.Instance?.SendSpecialEvent(parameter1, parameter2, parameter3, LevelText, false);
        else GAEventSender.Instance?.SendSpecialEvent(parameter1, parameter2, parameter3, false);
    }

    public void SendSpecialEvent(string parameter1, string parameter2, string parameter3, string parameter4, bool sendLevel) =>
        GAEventSender.Instance?.SendSpecialEvent(parameter1, parameter2, parameter3,
            sendLevel ? parameter4 + ":" + LevelText : parameter4, false);

    public void SendSpecialEvent(string eventName, string parameter1, string parameter2, string parameter3, string parameter4) =>
        GAEventSender.Instance?.SendSpecialEvent(eventName, parameter1, parameter2, parameter3, parameter4);

    public string GetDayText() => GAEventSender.Instance!.GetDayText("D2");

    public void SendLevelStartEvent(int level) => SendProgression(ProgressionStatus.Start, level);
    public void SendLevelCompleteEvent(int level) => SendProgression(ProgressionStatus.Complete, level);

    public string GetPlayTimeText() => Math.Floor(RequiredData_1.ApplicationPlayDuration / 10).ToString("000");
    public void SendResourceEvent(bool isSource, string currency, float amount, string itemType, string itemId) { }

    /// <summary>Like <see cref="GAEventSender.ClassifyCount"/>, but everything above 1000 is rounded down to thousands.</summary>
    public int SimplifyCount(int count) => count <= 1000 ? GAEventSender.ClassifyCount(count) : count / 1000 * 1000;

    static void SendProgression(ProgressionStatus status, int level) =>
        GlobalServices.GetService<IDesignAnalytics>().SendProgression(status, level.ToString());
}
