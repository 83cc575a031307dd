namespace Blastrix;

/// <summary>Switches the mine's music off or on. By default it is off while the state is active.</summary>
public class State_DisableBackgroundMusic : MonoStateComponent
{
    [Authored] bool _disableOnEnter = true;
    [Authored] bool _enableOnExit = true;
    [Authored] bool _enableOnEnter;
    [Authored] bool _disableOnExit;
    DS_BlastrixMusicGlobal _musicGlobal = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _musicGlobal = DS_BlastrixMusicGlobal.GlobalSingle;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_disableOnEnter) _musicGlobal.IsBackgroundMusicDisabled = true;
        if (_enableOnEnter) _musicGlobal.IsBackgroundMusicDisabled = false;
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_enableOnExit) _musicGlobal.IsBackgroundMusicDisabled = false;
        if (_disableOnExit) _musicGlobal.IsBackgroundMusicDisabled = true;
    }
}
