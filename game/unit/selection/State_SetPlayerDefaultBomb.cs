namespace Blastrix;

/// <summary>Sets the unit's default bomb to the one that the player has selected, and updates it when the selection changes.</summary>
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
