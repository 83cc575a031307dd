namespace Blastrix;

/// <summary>A shell that the player can select as the avatar.</summary>
public class ProfilePanelBlastrixModel : Component
{
    [Authored] SceneObject _selectedIndicator;
    [Authored] Button _button;
    [Authored] Transform _modelParent;
    int _blastrixIndex;
    DS_PlayerDBPersistent? _playerDB;

    public ItemKeyProvider? BlastrixKey { get; private set; }
    public Button Button => _button;

    protected override void WhenCreated() => _button.Clicked += OnButtonClicked;

    protected override void WhenDisabled() => _playerDB?.PlayerAvatarBlastrixIndex.onValueChanged -= OnPlayerAvatarBlastrixIndexChanged;

    public void Configure(ItemKeyProvider blastrixKey, int blastrixIndex)
    {
        (BlastrixKey, _blastrixIndex) = (blastrixKey, blastrixIndex);
        PlayerAvatar.SpawnModel(blastrixKey, _modelParent);
        _playerDB = GlobalDataSets.GetDataSet<DS_PlayerDBPersistent>();
        _playerDB.PlayerAvatarBlastrixIndex.onValueChanged += OnPlayerAvatarBlastrixIndexChanged;
        OnPlayerAvatarBlastrixIndexChanged(0, _playerDB.PlayerAvatarBlastrixIndex.Value);
        _selectedIndicator.transform.SetAsLastSibling();
    }

    void OnButtonClicked() => _playerDB!.PlayerAvatarBlastrixIndex.Value = _blastrixIndex;

    void OnPlayerAvatarBlastrixIndexChanged(int old, int index) => _selectedIndicator.SetActive(index == _blastrixIndex);
}
