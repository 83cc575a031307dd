namespace Blastrix;

/// <summary>The controls of the settings panel.</summary>
public class DS_BlastrixSettingsPanel : DataSet
{
    public Button CloseButton = null!;
    public Button DebugConsoleButton = null!;
    public Toggle VibrationToggle = null!;
    public Toggle SoundToggle = null!;
    public Toggle MusicToggle = null!;
    public Toggle HighQualityToggle = null!;
    public Toggle AdaptiveQualityToggle = null!;
    /// <summary>Hidden on a machine without a vibrator.</summary>
    public SceneObject VibrationRow = null!;
}

public class MNF_BlastrixSettings : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixSettingsPanel> _settingsPanel = new();

    public override void OnInstallManifestData(IActor? actor) => _settingsPanel.InstallField(actor);
}
