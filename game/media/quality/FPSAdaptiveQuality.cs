namespace Blastrix;

/// <summary>
/// Adapts the world's resolution to the frame rate while it is switched on. A rating selects a preset and a range of render scales. If the
/// range is not sufficient, the rating moves up or down.
/// </summary>
public class FPSAdaptiveQuality : MonoStateComponent
{
    const float SmoothFPS = 55;

    /// <summary>The settings to restore when this is switched off.</summary>
    [Authored] DrawingSettings _mainAsset;
    [Authored] DrawingSettings _shadowResolution1024Asset;
    [Authored] DrawingSettings _shadowResolution512Asset;
    [Authored] DrawingSettings _shadowResolution256Asset;
    [Authored, Resolved] DSGetter<DS_AdaptiveQuality> _quality = DSGetter<DS_AdaptiveQuality>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<float> _latestFPS = new();
    [Authored] Timer _interval = new();
    /// <summary>The pause after a step, before evaluations resume.</summary>
    [Authored] Timer _changedInterval = new();
    bool _isChanged;
    bool _isPresetActive;

    readonly record struct Band(
        DrawingSettings Preset, float LowestFPS, float LowScale, float HighScale, RenderQualityRating Down, RenderQualityRating Up);

    protected override void OnEnter()
    {
        base.OnEnter();
        var quality = _quality.Required;
        if (quality.Rating == 0) quality.Rating = RenderQualityRating.Maximum;
        _interval.SetFinishedForward();
        RegisterUpdate(UpdateMode.Update, OnUpdate);
        UntilExit(RestoreSettings);

        var options = new AdaptiveQualityDebuggerInstance(quality, _latestFPS.Required);
        DebugPage.Add(options);
        UntilExit(() => DebugPage.Remove(options));
    }

    void OnUpdate()
    {
        if (!_quality.Required.IsEnabled)
        {
            RestoreSettings();
            return;
        }
        if (_isChanged)
        {
            if (_changedInterval.Tick()) return;
            _changedInterval.Reset();
            _isChanged = false;
        }
        if (_interval.Tick()) return;
        Evaluate(_quality.Required, _latestFPS.Value);
        _interval.Reset();
    }

    void RestoreSettings()
    {
        if (!_isPresetActive) return;
        (Drawing.Settings, _isPresetActive) = (_mainAsset, false);
        _interval.SetFinishedForward();
    }

    void Evaluate(DS_AdaptiveQuality quality, float fps)
    {
        if (BandOf(quality.Rating) is not { } band) return;
        (Drawing.Settings, _isPresetActive) = (band.Preset, true);
        band.Preset.RenderScale = float.Lerp(band.LowScale, band.HighScale,
            ((fps - band.LowestFPS) / (SmoothFPS - band.LowestFPS)).Clamp01());

        var next = fps < band.LowestFPS ? band.Down : fps > SmoothFPS ? band.Up : quality.Rating;
        _isChanged = next != quality.Rating;
        quality.Rating = next;
    }

    Band? BandOf(RenderQualityRating rating) => rating switch
    {
        RenderQualityRating.Maximum => new(_shadowResolution1024Asset, 40, 0.75f, 1, RenderQualityRating.VeryHigh, Up: rating),
        RenderQualityRating.VeryHigh =>
            new(_shadowResolution512Asset, 35, 0.68f, 0.75f, RenderQualityRating.High, RenderQualityRating.Maximum),
        RenderQualityRating.High =>
            new(_shadowResolution512Asset, 30, 0.6f, 0.68f, RenderQualityRating.Medium, RenderQualityRating.VeryHigh),
        RenderQualityRating.Medium => new(_shadowResolution256Asset, 30, 0.5f, 0.6f, Down: rating, RenderQualityRating.High),
        _ => null,
    };
}

public enum RenderQualityRating { Maximum = 1000, VeryHigh = 900, High = 800, Medium = 700, Low = 600 }

/// <summary>
/// The switch and the rating of <see cref="FPSAdaptiveQuality"/>, kept apart from the player's choice of high or low quality.
/// </summary>
[LocalSave]
public class DS_AdaptiveQuality : DataSet<DS_AdaptiveQuality>
{
    public bool IsEnabled;
    /// <summary>0 until the first start.</summary>
    public RenderQualityRating Rating;
}

public class MNF_AdaptiveQuality : TemplateSingleDataManifest<DS_AdaptiveQuality>;

/// <summary>Shows the rating and the frame rate on the debug page.</summary>
public class AdaptiveQualityDebuggerInstance(DS_AdaptiveQuality quality, IVar<float> latestFPS)
{
    [DebugGroup("Auto resolution")]
    public int CurrentQualityRating { get => (int)quality.Rating; set => quality.Rating = (RenderQualityRating)value; }
    public float AverageFPS { get => latestFPS.Value; set => latestFPS.Value = value; }
}
