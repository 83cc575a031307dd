namespace Blastrix;

/// <summary>The controls of the settings panel.</summary>
public class DS_BlastrixSettingsPanel : DataSet
{
    public Button CloseButton;
    public Button DebugConsoleButton;
    public Toggle VibrationToggle;
    public Toggle SoundToggle;
    public Toggle MusicToggle;
    public Toggle HighQualityToggle;
    public Toggle AdaptiveQualityToggle;
    /// <summary>Hidden on a device without a vibrator.</summary>
    public SceneObject VibrationRow;
}

public class MNF_BlastrixSettings : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixSettingsPanel> _settingsPanel = new();

    public override void OnInstallManifestData(IActor? actor) => _settingsPanel.InstallField(actor);
}
