namespace Blastrix;

/// <summary>Selects the quality on the very first start: low on a weak computer, or if the first run is too slow.</summary>
public class SAB_BlastrixDynamicQuality : AmbrelApplicationBehaviour
{
    const int WaitSecondsForFrameStability = 20, FrameRateCalculateDuration = 20, TargetFrameRateThreshold = 30;
    /// <summary>
    /// Longer frames are counted as this long, because the system has held up the game, for example while the window was dragged.
    /// </summary>
    const float LongestFrame = 0.25f;

    IBlastrixSettingsService? _settingsService;
    ICoreApplicationPersistentDataSet _appData = null!;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _appData = GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>();
        if (GlobalServices.TryGetService(out _settingsService)) Estimate(_settingsService);
        else GlobalServices.RegisterServiceChange<IBlastrixSettingsService>(OnServiceChanged);
    }

    protected override void WhenDestroyed()
    {
        GlobalServices.UnRegisterServiceChange<IBlastrixSettingsService>(OnServiceChanged);
        base.WhenDestroyed();
    }

    internal static bool IsLowEnd(DeviceFacts device) =>
        device.PointerSize == 4 || device.SystemMemory < 3500 || device.ProcessorCount < 4 || device.GraphicsMemory is > 0 and < 1024
        || device.GraphicsInterface.StartsWith("OpenGL ES 2.0", StringComparison.Ordinal);

    void OnServiceChanged(DataChangeArgs<IBlastrixSettingsService> change)
    {
        if (change.NewData is not { } settings) return;
        GlobalServices.UnRegisterServiceChange<IBlastrixSettingsService>(OnServiceChanged);
        Estimate(_settingsService = settings);
    }

    void Estimate(IBlastrixSettingsService settings)
    {
        if (!_appData.AdaptiveQualityEnabled) return;
        settings.IsHighQuality = !IsLowEnd(Device.Facts);
        if (settings.IsHighQuality) StartRoutine(CheckFrameRate(settings));
        _appData.AdaptiveQualityEnabled = false;
    }

    static IEnumerator CheckFrameRate(IBlastrixSettingsService settings)
    {
        while (DataSetRegistry<GameModeDataSet>.TryGetGlobalData() is not { IsRunning: true }) yield return Wait.Frame;
        yield return Wait.Seconds(WaitSecondsForFrameStability);

        var (elapsed, frames) = (0.0, 0);
        while (elapsed < FrameRateCalculateDuration)
        {
            yield return Wait.Frame;
            if (App.IsPaused) continue; // the system may show hidden windows only once a second
            elapsed += Math.Min(Clock.RealDelta, LongestFrame);
            frames++;
        }
        // Rounded, or the error in the frame times would put a steady 30 just below the threshold.
        if (Math.Round(frames / elapsed, 3) < TargetFrameRateThreshold) settings.IsHighQuality = false;
    }
}
