namespace Norvane;

/// <summary>Measures the frame rate several times per second.</summary>
public class FPSTrackingState : MonoStateComponent
{
    /// <summary>If true, measuring is paused, for times that are not representative.</summary>
    [Authored] bool _paused;
    /// <summary>Restarts the current measurement.</summary>
    [Authored] EventField _resetSignal = new();
    [Authored, Resolved] DSVarGetter<float> _latestFPS = new();
    /// <summary>Measurements per second.</summary>
    [Authored] float _rate = 4;
    int _frameCount;
    float _totalDeltaTime;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_resetSignal, ResetTracking);
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnUpdate()
    {
        if (_paused) return;
        _frameCount++;
        // In real time, because slow motion and pauses would distort the result.
        _totalDeltaTime += Clock.RealDelta;
        var interval = 1.0 / _rate;
        if (interval >= _totalDeltaTime) return;
        _latestFPS.Value = _frameCount / _totalDeltaTime;
        _frameCount = 0;
        _totalDeltaTime -= (float)interval;
    }

    void ResetTracking(EventArgs args) => (_frameCount, _totalDeltaTime) = (0, 0);
}

/// <summary>The measured frame rate.</summary>
public class FPSTrackingDataSet : DataSet<FPSTrackingDataSet>
{
    public float LowestFPSWhilePlaying;
}

public class FPSTrackingManifest : MBDataSetManifest
{
    [Authored] DSInstaller<FPSTrackingDataSet> _trackingData = new();

    public override void OnInstallManifestData(IActor? actor) => _trackingData.InstallField(actor);
}
