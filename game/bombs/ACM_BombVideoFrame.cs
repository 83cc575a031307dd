/*
 * Shows the card without a video at each start, then requests the clip if the item is unlocked and
 * has a valid one. OnVideoLoaded switches the objects once the clip arrives, and stopping releases
 * what was requested.
 */
namespace Blastrix;

/// <summary>Plays a video of an unlocked bomb on its card. Shows other objects while the video loads, or if there is none.</summary>
public class ACM_BombVideoFrame : ActorBehaviour
{
    [Authored] DSVarGetter<ItemKeyProvider> _itemKey = new();
    [Authored] VideoPlayer _videoPlayer;
    [Authored] SceneObject[] _hasNoVideoSceneObjects = [];
    [Authored] SceneObject[] _hasVideoSceneObjects = [];
    DS_BombItem? _bombItem;
    bool _isRequested;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _isRequested = false;
        Show(hasVideo: false);
        // Returning here or below leaves _isRequested false, so stopping won't touch _bombItem,
        // which may be null.
        if (_itemKey.Get(Actor)!.Value is not { } item || !item.GetDataSet<DS_LockedItem>().IsUnlocked) return;
        _bombItem = item.GetDataSet<DS_BombItem>();
        if (!_bombItem.VideoClipHandle.RuntimeKeyIsValid()) return;
        _isRequested = true;
        _bombItem.VideoClipHandle.RequestAsset(this, OnVideoLoaded).Forget(this);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        if (!_isRequested) return;
        // Passes the same owner and callback as the request, so the two calls pair up.
        _bombItem!.VideoClipHandle.RequestRelease(this, OnVideoLoaded);
        _isRequested = false;
    }

    void OnVideoLoaded(VideoClip? clip)
    {
        // Without a clip the card keeps its no-video look.
        if (clip is null) return;
        Show(hasVideo: true);
        _videoPlayer.Clip = clip;
    }

    void Show(bool hasVideo)
    {
        _hasNoVideoSceneObjects.SetActiveAll(!hasVideo);
        _hasVideoSceneObjects.SetActiveAll(hasVideo);
    }
}
