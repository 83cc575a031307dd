namespace Blastrix;

/// <summary>Gives the unit the default bomb that the player has chosen, also when the choice changes.</summary>
public class State_SetPlayerDefaultBomb : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Blastrix> _blastrix = new();
    IPlayerDefaultBombService _playerDefaultBombService = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _playerDefaultBombService = GlobalServices.GetService<IPlayerDefaultBombService>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _blastrix.Required.DefaultBombProvider = _playerDefaultBombService.SelectedDefaultBombProvider!;
        _playerDefaultBombService.OnSelectedDefaultBombProviderChanged += OnProviderChanged;
        UntilExit(() => _playerDefaultBombService.OnSelectedDefaultBombProviderChanged -= OnProviderChanged);
    }

    void OnProviderChanged(ItemKeyProvider? old, ItemKeyProvider provider) => _blastrix.Required.DefaultBombProvider = provider;
}
