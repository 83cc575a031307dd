/*
 * Serves the player's settings straight from two persistent data sets, so the properties keep no
 * copies of their own. OnServiceBegin fetches both sets and must run before a property is used.
 * Setting the quality also changes the drawing settings and switches passes on or off, while
 * SaveSettings is what writes the sets out.
 */
namespace Blastrix;

/// <summary>Reads and writes the player's settings, and applies the quality to the renderer.</summary>
public class APS_BlastrixSettings : ApplicationMonoService<IBlastrixSettingsService>, IBlastrixSettingsService
{
    const int HighQualityRating = 1;

    [Authored] DrawingSettings _mainRendererPipelineAsset;
    [Authored] PassList[] _renderers = [];
    [Authored] float _highQualityRenderScale = 1;
    [Authored] float _lowQualityRenderScale = 0.6f;
    ICoreApplicationPersistentDataSet _appData = null!;
    ICoreGameSettingsDataSet _gameSettings = null!;

    protected override IBlastrixSettingsService Service => this;

    public override void OnServiceBegin()
    {
        _appData = GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>();
        _gameSettings = GlobalDataSets.GetDataSet<ICoreGameSettingsDataSet>();
        // Assigning the stored value to itself runs the setter, which hands it to BlastrixHaptic.
        IsVibrationEnabled = _gameSettings.IsHapticEnabled;
        Drawing.Settings = _mainRendererPipelineAsset;
        // Called directly because the IsHighQuality setter returns early on an unchanged value and
        // would leave the renderer as it was.
        UpdateRendererQuailty(IsHighQuality);
    }

    public override void OnServiceStop() { }

    public bool IsVibrationEnabled
    {
        get => _gameSettings.IsHapticEnabled;
        set => BlastrixHaptic.IsEnabled = _gameSettings.IsHapticEnabled = value;
    }

    /// <summary>
    /// The volume is a number but the switch has two states: a stored 0.3 or 0.5 reads as off, and
    /// setting the switch replaces it with 0 or 1.
    /// </summary>
    public bool IsSoundEnabled { get => _gameSettings.SFXValue > 0.5f; set => _gameSettings.SFXValue = value ? 1 : 0; }
    public bool IsMusicEnabled { get => _gameSettings.MusicValue > 0.5f; set => _gameSettings.MusicValue = value ? 1 : 0; }
    public bool IsDebuggerValidated { get => _appData.IsDebuggerValidated; set => _appData.IsDebuggerValidated = value; }

    public bool IsHighQuality
    {
        get => _appData.RenderQualityRatingValue == HighQualityRating;
        set
        {
            if (value == IsHighQuality) return;
            _appData.RenderQualityRatingValue = value ? HighQualityRating : 0;
            UpdateRendererQuailty(value);
        }
    }

    public void SaveSettings()
    {
        ((IDataSet)_gameSettings).SaveData(null);
        ((IDataSet)_appData).SaveData(null);
    }

    [PlayCommand("high-quality")]
    static void SetHighQuality(bool isHigh) => GlobalServices.GetService<IBlastrixSettingsService>().IsHighQuality = isHigh;

    void UpdateRendererQuailty(bool isHighQuality)
    {
        _mainRendererPipelineAsset.RenderScale = isHighQuality ? _highQualityRenderScale : _lowQualityRenderScale;
        // Passes are matched by name across all lists, so a renamed pass would no longer follow
        // the quality.
        foreach (var pass in _renderers.SelectMany(list => list.Passes))
            if (pass.name is "GrabPassRenderFeature" or "AfterTransparent") pass.IsActive = isHighQuality;
    }
}
