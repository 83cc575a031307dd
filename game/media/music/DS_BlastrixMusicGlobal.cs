namespace Blastrix;

/// <summary>Lets the game switch off the mine's music temporarily. The player's music setting is separate and affects the mixer.</summary>
public class DS_BlastrixMusicGlobal : DataSet<DS_BlastrixMusicGlobal>
{
    [Authored] bool _isBackgroundMusicDisabled;

    public event Action<bool>? onIsBackgroundMusicDisabledChanged;

    public bool IsBackgroundMusicDisabled
    {
        get => _isBackgroundMusicDisabled;
        set
        {
            if (_isBackgroundMusicDisabled == value) return;
            _isBackgroundMusicDisabled = value;
            onIsBackgroundMusicDisabledChanged?.Invoke(value);
        }
    }
}

public class MNF_BlastrixMusicGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixMusicGlobal> _music = new();

    public override void OnInstallManifestData(IActor? actor) => _music.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_music];
}
