namespace Blastrix;

/// <summary>Gives the unit the default bomb that the player has chosen, also when the choice changes.</summary>
public class State_SetPlayerDefaultBomb : MonoStateComponent
{
    [Authored] DSGetter<DS_Blastrix> _blastrix = new();
    IPlayerDefaultBombService _playerDefaultBombService = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _blastrix.GetDataSet(Actor);
        _playerDefaultBombService = GlobalServices.GetService<IPlayerDefaultBombService>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _blastrix.Data!.DefaultBombProvider = _playerDefaultBombService.SelectedDefaultBombProvider!;
        _playerDefaultBombService.OnSelectedDefaultBombProviderChanged += OnProviderChanged;
    }

    protected override void OnExit()
    {
        base.OnExit();
        _playerDefaultBombService.OnSelectedDefaultBombProviderChanged -= OnProviderChanged;
    }

    void OnProviderChanged(ItemKeyProvider? old, ItemKeyProvider provider) => _blastrix.Data!.DefaultBombProvider = provider;
}
