namespace Blastrix;

/// <summary>
/// Shows new badges one after another. They are collected in a row, and the last one flies to the place where the player can find all of
/// them.
/// </summary>
public class BadgeUnlockedPanel : Component
{
    const float GatherSeconds = 0.5f, GatheredSize = 190;

    [Authored] Image _badgeIcon;
    [Authored] Label _title;
    [Authored] Label _description;
    [Authored] PocketMoneyGift _pocketMoney;
    /// <summary>The parent of the badges that have already been shown.</summary>
    [Authored] RectTransform _badgeGridContainer;
    [Authored] AudioSource _audioSource;
    [Authored] AudioClip _clickSfx;
    [Authored] float _jumpPower = 26, _jumpDuration = 0.35f, _flyDuration = 0.45f;
    /// <summary>Covers the screen.</summary>
    [Authored] Button _continueButton;

    readonly List<string> _pendingBadgeIds = [];
    RectTransform? _targetRect;
    Vector2 _restPosition;
    int _currentIndex;
    bool _isClosing, _configured;

    RectTransform IconRect => (RectTransform)_badgeIcon.transform;
    /// <summary>Hidden while the row is empty.</summary>
    Image GridPlate => _badgeGridContainer.GetComponent<Image>()!;

    protected override void WhenCreated() => _restPosition = IconRect.AnchoredPosition;
    protected override void WhenEnabled() => _continueButton.Clicked += OnScreenClick;

    protected override void WhenDisabled()
    {
        _continueButton.Clicked -= OnScreenClick;
        _configured = false;
    }

    /// <param name="pendingBadgeIds">The minimized keys of the badges.</param>
    /// <param name="targetRect">The target of the last badge's flight; null for none.</param>
    public void Configure(IEnumerable<string> pendingBadgeIds, RectTransform? targetRect)
    {
        (_targetRect, _currentIndex, _isClosing, _configured) = (targetRect, 0, false, true);
        _pendingBadgeIds.Clear();
        _pendingBadgeIds.AddRange(pendingBadgeIds);
        foreach (var gathered in _badgeGridContainer.Children.ToArray()) Objects.Destroy(gathered.sceneObject);
        _badgeGridContainer.sceneObject.SetActive(_pendingBadgeIds.Count > 1);
        GridPlate.enabled = false;
        Present();
    }

    void Present()
    {
        var badge = _pendingBadgeIds.ElementAtOrDefault(_currentIndex) is { } id
            ? DS_BadgeGlobal.GlobalSingle.GetBadgeItemKpByMinimizedKey(id)?.GetDataSet<DS_Badge>() : null;
        (_badgeIcon.enabled, _badgeIcon.Sprite) = (badge?.Icon is not null, badge?.Icon);
        _title.Text = badge?.Title ?? "";
        _description.Text = badge?.Mission?.GetDescription() ?? "";
        _pocketMoney.Show(badge?.PocketMoney ?? 0);

        _audioSource.PlayOneShot(_clickSfx);
        Tweens.Kill(IconRect);
        IconRect.AnchoredPosition = _restPosition;
        _ = IconRect.JumpTo(IconRect.Position, _jumpPower, _jumpDuration);
    }

    void OnScreenClick()
    {
        if (_isClosing || !_configured) return;
        if (_currentIndex < _pendingBadgeIds.Count - 1)
        {
            Gather();
            _currentIndex++;
            Present();
            return;
        }
        _isClosing = true;
        if (_pendingBadgeIds.Count > 0)
        {
            _audioSource.PlayOneShot(_clickSfx);
            FlyToTarget();
        }
        ToggleableRequestProvider.CloseToggleable(GetComponentInParent<IActor>()!.ActorID);
    }

    /// <summary>The badge's place in the row is reserved immediately, but it is only visible when the badge has arrived.</summary>
    void Gather()
    {
        if (!_badgeIcon.enabled) return;
        GridPlate.enabled = true;
        var slot = CopyIcon("BadgeGridItem", _badgeGridContainer);
        slot.Alpha = 0;
        var place = (RectTransform)slot.transform;
        place.SizeDelta = new(GatheredSize);
        var ghost = CopyIcon("BadgeFlyGhost", IconRect.Parent!);
        var flight = (RectTransform)ghost.transform;
        _ = Tweens.Sequence()
            .Append(flight.MoveTo(place.Position, GatherSeconds).Eased(Ease.InOutQuad))
            .Join(flight.ResizeTo(place.SizeDelta, GatherSeconds).Eased(Ease.InOutQuad))
            .AppendCall(() =>
            {
                slot.Alpha = 1;
                Objects.Destroy(ghost.sceneObject);
            });
    }

    /// <summary>The copy outlives the panel, which closes in the meantime.</summary>
    void FlyToTarget()
    {
        if (!_badgeIcon.enabled || _targetRect is null || !_targetRect.IsAlive()) return;
        var icon = CopyIcon("BadgeFlyIcon", Canvas.Above(transform)!.Top.transform);
        _ = Tweens.Sequence()
            .Append(icon.transform.MoveTo(_targetRect.Position, _flyDuration).Eased(Ease.InOutQuad))
            .Join(icon.transform.ScaleTo(0, _flyDuration).Eased(Ease.InBack))
            .AppendCall(() => Objects.Destroy(icon.sceneObject));
    }

    Image CopyIcon(string name, Transform parent)
    {
        var rect = new SceneObject(name, parent).AddComponent<RectTransform>();
        rect.Position = IconRect.Position;
        rect.SizeDelta = IconRect.Size;
        var image = rect.sceneObject.AddComponent<Image>();
        (image.Sprite, image.KeepsAspect) = (_badgeIcon.Sprite, true);
        return image;
    }
}
