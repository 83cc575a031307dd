/*
 * Fills the panel from an item key: name, attribute rows, preview video and a cloned UI model.
 * Evaluate first calls Clear, which removes the previous model and releases the previous video, so
 * a null key leaves neither behind. Exiting clears in the same way. _videoRequested tells
 * OnVideoLoaded and Clear whether a video was requested.
 */
namespace Blastrix;

/// <summary>Shows a skin's name, bonuses and model, and its preview video if there is one.</summary>
public class State_BlastrixSkinDetailsPanel : ItemKeyOwnerBaseState
{
    [Authored] AttributeModificationDisplay[] _attributeDisplays = [];
    [Authored] Mono_BlastrixItemNameText _nameText;
    [Authored] SceneObject[] _videoAvailableSceneObjects = [], _videoUnAvailableSceneObjects = [];
    [Authored] VideoPlayer _videoPlayer;
    [Authored] RectTransform _videoAvailableIconSpawnPoint, _videoUnAvailableIconSpawnPoint;
    SceneObject? _modelInstance;
    DS_BlastrixSkinItem? _videoRequested;

    protected override void OnExit()
    {
        base.OnExit();
        Clear();
    }

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        base.Evaluate(itemKey);
        Clear();
        if (itemKey is null) return;

        var skin = itemKey.GetDataSet<DS_BlastrixSkinItem>();
        _nameText.Configure(itemKey);
        foreach (var (index, display) in _attributeDisplays.Index())
        {
            // Rows without an attribute are hidden: with 4 displays and 2 attributes, indexes 2
            // and 3 go off. Attributes beyond the last display are not shown.
            display.sceneObject.SetActive(index < skin.ExtraAttributes.Length);
            if (index < skin.ExtraAttributes.Length)
                display.SetDisplay(skin.ExtraAttributes[index].TargetAttribute, skin.ExtraAttributes[index].Addition);
        }

        var hasVideo = skin.VideoClip.RuntimeKeyIsValid();
        // The field is set before the request, so a callback that comes at once already passes the
        // check in OnVideoLoaded.
        if (hasVideo) (_videoRequested = skin).VideoClip.RequestAsset(this, OnVideoLoaded).Forget(this);
        foreach (var part in _videoAvailableSceneObjects) part.SetActive(hasVideo);
        foreach (var part in _videoUnAvailableSceneObjects) part.SetActive(!hasVideo);

        _modelInstance = Objects.Clone(skin.UIModel!, hasVideo ? _videoAvailableIconSpawnPoint : _videoUnAvailableIconSpawnPoint);
        ((RectTransform)_modelInstance.transform).Fill().LocalScale = Vector3.One;
    }

    void OnVideoLoaded(VideoClip? clip)
    {
        if (_videoRequested is not null) _videoPlayer.Clip = clip;
    }

    void Clear()
    {
        Objects.Destroy(_modelInstance);
        _modelInstance = null;
        if (_videoRequested is null) return;
        // Detached before the release, so the player does not keep a clip that may be unloaded.
        _videoPlayer.Clip = null;
        _videoRequested.VideoClip.RequestRelease(this, OnVideoLoaded);
        _videoRequested = null;
    }
}
