using Engine;

namespace Blastrix;

/// <summary>Shows a player's shell as an animated model. Lists with many players use the shell's icon instead, which they share.</summary>
public class PlayerAvatar : PlayerInfoDisplayBase
{
    [Authored] RectTransform? _spawnParent;
    [Authored] Mono_ItemIcon? _icon;
    SceneObject? _blastrixAvatarInstance;

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        Objects.Destroy(_blastrixAvatarInstance);
    }

    protected override void UpdateDisplay()
    {
        Objects.Destroy(_blastrixAvatarInstance);
        _blastrixAvatarInstance = null;
        var avatar = _playerDBService!.GetAvatarBlastrix(_playerInformation!);
        _icon?.Configure(avatar, "Default");
        if (_spawnParent is not null) _blastrixAvatarInstance = SpawnModel(avatar, _spawnParent);
    }

    /// <summary>Creates an animated model of a shell with the size of the parent.</summary>
    public static SceneObject SpawnModel(ItemKeyProvider skin, Transform parent)
    {
        var model = Objects.Clone(skin.GetDataSet<DS_BlastrixSkinItem>().UIModel!, parent);
        model.transform.ResetLocalValues();
        ((RectTransform)model.transform).Fill();
        var actor = model.GetComponent<IActor>()!;
        actor.InitializeIfNot();
        actor.GetDataSet<IBlastrixSkinUIModelController>().EnableDropShadow(true);
        return model;
    }
}

/// <summary>The user's own avatar, which changes with their selection.</summary>
public class UserPlayerAvatar : PlayerAvatar
{
    protected override void WhenEnabled() => RequestInitialize();

    protected override void WhenDestroyed()
    {
        _playerInformation?.onAvatarBlastrixIndexChanged -= OnAvatarChanged;
        base.WhenDestroyed();
    }

    protected override void OnReady()
    {
        _playerInformation = _playerDBPersistent!.PlayerInformation;
        _playerInformation.onAvatarBlastrixIndexChanged += OnAvatarChanged;
    }

    void OnAvatarChanged(int old, int index) => UpdateDisplay();
}
