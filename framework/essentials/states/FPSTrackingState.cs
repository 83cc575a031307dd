namespace Norvane;

/// <summary>Measures how many frames a second the game draws, some times a second.</summary>
public class FPSTrackingState : MonoStateComponent
{
    /// <summary>Holds the measuring, for stretches that would say nothing about the game.</summary>
    [Authored] bool _paused;
    /// <summary>Begins the current measurement anew.</summary>
    [Authored] EventField _resetSignal = new();
    [Authored, Resolved] DSVarGetter<float> _latestFPS = new();
    /// <summary>Measurements a second.</summary>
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
        // In real time, or slow motion and a standing game would count as speed.
        _totalDeltaTime += Clock.RealDelta;
        var interval = 1.0 / _rate;
        if (interval >= _totalDeltaTime) return;
        _latestFPS.Value = _frameCount / _totalDeltaTime;
        _frameCount = 0;
        _totalDeltaTime -= (float)interval;
    }

    void ResetTracking(EventArgs args) => (_frameCount, _totalDeltaTime) = (0, 0);
}

/// <summary>How well the game runs on this machine.</summary>
public class FPSTrackingDataSet : DataSet<FPSTrackingDataSet>
{
    public float LowestFPSWhilePlaying;
}

public class FPSTrackingManifest : MBDataSetManifest
{
    [Authored] DSInstaller<FPSTrackingDataSet> _trackingData = new();

    public override void OnInstallManifestData(IActor? actor) => _trackingData.InstallField(actor);
}
