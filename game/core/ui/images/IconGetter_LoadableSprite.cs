namespace Blastrix;

/// <summary>An item icon that is loaded when the first display asks for it, and released after the last one.</summary>
[Toolkit]
public class IconGetter_LoadableSprite : IconGetterBase
{
    public LoadableReferenceHandlerSprite Sprite = new();
    Action? _onLoaded;
    Sprite? _loadedSprite;

    public override void LoadItemIcon(Action? onLoaded)
    {
        _onLoaded = onLoaded;
        Sprite.RequestAsset(this, OnLoaded).Forget();
    }

    public override void ReleaseItemIcon()
    {
        Sprite.RequestRelease(this, OnLoaded);
        (_loadedSprite, _onLoaded) = (null, null);
    }

    public override void HandleIconRequester(IIconRequester requester) => requester.OnIconReceived(_loadedSprite);

    void OnLoaded(Sprite? sprite)
    {
        var callback = _onLoaded;
        (_loadedSprite, _onLoaded) = (sprite, null);
        callback?.Invoke();
    }
}
