namespace Blastrix;

/// <summary>The announced opening date of the next world. After the first date has passed, it is always the coming Sunday.</summary>
public class DS_UpComingMarsGlobal : DataSet<DS_UpComingMarsGlobal>
{
    static readonly DateTime _firstDate = new(2026, 4, 10);

    /// <summary>In local time.</summary>
    public static DateTime MarsReleaseDate { get; private set; } = _firstDate;

    static DS_UpComingMarsGlobal() => Statics.OnReset(() => MarsReleaseDate = _firstDate);

    /// <summary>Whether the player has reached the required level.</summary>
    public bool IsNotificationActive { get; set; }

    public static TimeSpan RemainingTime => MarsReleaseDate > Clock.LocalTime ? MarsReleaseDate - Clock.LocalTime : TimeSpan.Zero;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        var today = Clock.LocalTime.Date;
        if (Clock.LocalTime > MarsReleaseDate) MarsReleaseDate = today.AddDays((7 - (int)today.DayOfWeek) % 7);
    }
}

public class DS_UpComingMarsGlobalPersistent : DataSet
{
    public bool FullScreenShownOnce;
}

public class MNF_UpComingMars : MBDataSetManifest
{
    [Authored] DSInstaller<DS_UpComingMarsGlobal> _upcomingMars = new();
    [Authored] DSInstaller<DS_UpComingMarsGlobalPersistent> _upcomingMarsPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _upcomingMars.InstallField(actor);
        _upcomingMarsPersistent.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_upcomingMars, _upcomingMarsPersistent];
}
