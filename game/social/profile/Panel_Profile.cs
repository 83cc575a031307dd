using Engine;

namespace Blastrix;

/// <summary>
/// The player's profile. It has three pages: the details, the name, and the selection of an avatar. Changes are uploaded when the panel
/// closes.
/// </summary>
public class Panel_Profile : QAToggleableActor
{
    [Authored] EventField _openPanel = new();
    [Authored] EventField _closePanel = new();
    [Authored] EventField<CloudDatabaseSpecifiedUploadRequest> _fillUploadSpecifiedData = new();
    [Authored] Button _selectAvatarButton;
    [Authored] Transform _avatarSelectionModelsParent;
    [Authored] SceneObject _avatarModelBlueprint;
    [Authored] SceneObject _mainPanel;
    [Authored] SceneObject _avatarSelectionPanel;
    [Authored] Button _avatarSelectionBackButton;
    [Authored] Button _avatarSelectionSaveButton;
    [Authored] Button _changeNameButton;
    [Authored] EditPlayerNamePopup _changeNamePanel;
    [Authored] QAToggleableActor _profileDetailsPanel;
    readonly List<ProfilePanelBlastrixModel> _avatarModels = [];
    DS_PlayerDBPersistent _playerDBPersistent = null!;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _profileDetailsPanel.UserActor = this;
        _profileDetailsPanel.InitializeIfNot();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _playerDBPersistent = GlobalDataSets.GetDataSet<DS_PlayerDBPersistent>();
        _toggleableData.onClosed += OnPanelClosed;
        _selectAvatarButton.Clicked += OnSelectAvatarButton;
        _avatarSelectionBackButton.Clicked += CloseAvatarSelectionPanel;
        _avatarSelectionSaveButton.Clicked += CloseAvatarSelectionPanel;
        _changeNameButton.Clicked += OnChangeNameButton;
        _profileDetailsPanel.BeginIfNot();
    }

    // The panel stays loaded at the base, so show the details first each time.
    protected override void OnOpening() => CloseAvatarSelectionPanel();

    protected override void OnStop()
    {
        base.OnStop();
        _toggleableData.onClosed -= OnPanelClosed;
        _selectAvatarButton.Clicked -= OnSelectAvatarButton;
        _avatarSelectionBackButton.Clicked -= CloseAvatarSelectionPanel;
        _avatarSelectionSaveButton.Clicked -= CloseAvatarSelectionPanel;
        _changeNameButton.Clicked -= OnChangeNameButton;
        ClearModelInstances();
        _profileDetailsPanel.StopIfNot();
    }

    void OnChangeNameButton()
    {
        _closePanel.Raise(_profileDetailsPanel);
        _mainPanel.SetActive(false);
        _changeNamePanel.Show(ChangeNamePanelClosed);
    }

    void ChangeNamePanelClosed()
    {
        _mainPanel.SetActive(true);
        _openPanel.Raise(_profileDetailsPanel);
        // Send it immediately, in case the player quits now and signs in at another computer.
        SendNameToAccount();
    }

    void OnSelectAvatarButton()
    {
        _closePanel.Raise(_profileDetailsPanel);
        _mainPanel.SetActive(false);
        _avatarSelectionPanel.SetActive(true);
        ClearModelInstances();
        var skins = DS_PlayerShellSkinLogic.GlobalSingle.AvailableSkins.Pairs;
        for (var i = 0; i < skins.Count; i++)
            if (skins[i].KeyProvider!.GetDataSet<DS_LockedItem>().IsUnlocked) AddModel(skins[i].KeyProvider!, i);
    }

    void AddModel(ItemKeyProvider skin, int index)
    {
        var model = Objects.Clone(_avatarModelBlueprint, _avatarSelectionModelsParent).GetComponent<ProfilePanelBlastrixModel>()!;
        model.Configure(skin, index);
        _avatarModels.Add(model);
        model.Button.Key = Key.Digit1 + _avatarModels.Count - 1;
    }

    void CloseAvatarSelectionPanel()
    {
        _mainPanel.SetActive(true);
        _openPanel.Raise(_profileDetailsPanel);
        _avatarSelectionPanel.SetActive(false);
        ClearModelInstances();
    }

    void ClearModelInstances()
    {
        foreach (var model in _avatarModels) Objects.Destroy(model.sceneObject);
        _avatarModels.Clear();
    }

    void OnPanelClosed(DS_IToggleable panel)
    {
        CloseAvatarSelectionPanel();
        _changeNamePanel.sceneObject.SetActive(false);
        _closePanel.Raise(_profileDetailsPanel);
        SendNameToAccount();
        var profile = _playerDBPersistent;
        if (profile.PlayerName.IsDirty || profile.PlayerAvatarBlastrixIndex.IsDirty || profile.SelectedTitleIndex.IsDirty) Upload();
    }

    void SendNameToAccount()
    {
        if (_playerDBPersistent.PlayerName is { IsDirty: true, Value: { Length: > 0 } name }
            && GlobalServices.TryGetService<IAuthenticationService>(out var login) && login.IsSignedIn)
            login.SetUserNameAsync(name).Forget(this);
    }

    void Upload()
    {
        if (!GlobalServices.TryGetService<IFirebaseFireStoreService>(out var documents) || !documents.IsReady) return;
        if (!GlobalServices.TryGetService<IUploadDatabaseDataService>(out var upload) || !upload.IsReady) return;
        var request = new CloudDatabaseSpecifiedUploadRequest { DataToUpload = [_playerDBPersistent] };
        _fillUploadSpecifiedData.Raise(this, request);
        var filled = request.FilledUploadData;
        if (filled.UpdatedTables.Count == 0 || filled.UpdatedDataSets.Count == 0) return;
        Log.Info("Updated Dataset Name: " + string.Join(", ", filled.UpdatedDataSets));
        Log.Info("Updated Table Name: " + string.Join(", ", filled.UpdatedTables.Select(table => table.UpdatedTable)));
        upload.UploadData(new() { UploadedData = filled }).Forget(this);
    }
}
