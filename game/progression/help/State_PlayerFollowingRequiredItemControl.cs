namespace Blastrix;

/// <summary>
/// When a bomb could not break something, shows the required bomb beside the unit for a few seconds. A click on it selects that bomb.
/// </summary>
[ListedBefore(typeof(State_PlayerFireRequester))] // which would throw a bomb
public class State_PlayerFollowingRequiredItemControl : MonoStateComponent
{
    const float ShownSeconds = 5, OffsetY = -0.25f, Z = -0.1f, BubbleRadius = 0.5f;
    /// <summary>So long after it has gone, a click is still meant for it.</summary>
    const float LateClickSeconds = 1;

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _playerPhysics = new();
    [Authored, Resolved] DSGetter<IInGameInputProvider> _inputProvider = DSGetter<IInGameInputProvider>.SingleGlobal();
    [Authored] EventField<ItemKeyProvider> _bombRequired = new();
    [Authored] SceneObject _itemRequiredBadge;
    [Authored] SpriteRenderer _itemRequiredSprite;
    [Authored] float _requiredSpriteSize = 1;
    Routine? _routine;
    IconRequester_SpriteRenderers? _iconRequester;
    ItemKeyProvider? _bomb;
    bool _isPressed;
    float _lastShown = float.MinValue;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_bombRequired, OnBombRequired);
        var input = _inputProvider.Required;
        input.OnPointerDown += OnPointerDown;
        UntilExit(() => input.OnPointerDown -= OnPointerDown);
        input.OnPointerUp += OnPointerUp;
        UntilExit(() => input.OnPointerUp -= OnPointerUp);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _itemRequiredBadge.SetActive(false);
        StopRoutine(_routine);
        _iconRequester?.Release();
    }

    void OnBombRequired(EventArgs args, ItemKeyProvider bomb)
    {
        _bomb = bomb;
        _iconRequester?.Release();
        _iconRequester = new(_itemRequiredSprite) { Size = _requiredSpriteSize };
        _iconRequester.Request(bomb);
        this.StartCleanRoutine(Follow(), ref _routine);
    }

    IEnumerator Follow()
    {
        _itemRequiredBadge.SetActive(true);
        _itemRequiredBadge.GetComponent<Animator>()?.SetTrigger("Play");
        var (badge, unit) = (_itemRequiredBadge.transform, _playerPhysics.Required.Rigidbody!.transform);
        for (var shown = 0f; shown < ShownSeconds; shown += Clock.Delta)
        {
            // The unit rotates, but the icon stays upright.
            (badge.Position, badge.Rotation) = (new(unit.Position.X, unit.Position.Y + OffsetY, Z), Quaternion.Identity);
            _lastShown = Clock.Now;
            yield return Wait.Frame;
        }
        _itemRequiredBadge.SetActive(false);
    }

    void OnPointerDown(PointerEvent? pointer, int fingers)
    {
        if (pointer is not { Identity: Touches.LeftButton }) return;
        var isOnBadge = Clock.Now < _lastShown + LateClickSeconds && IsOnBadge(pointer.Position);
        pointer.IsStray |= isOnBadge;
        _isPressed = isOnBadge && _itemRequiredBadge.IsActive;
    }

    bool IsOnBadge(Vector2 point)
    {
        if (Camera.Main is not { } camera) return false;
        var icon = _itemRequiredSprite.transform.Position;
        var place = camera.ScreenToWorldPoint(new(point, MathF.Abs(camera.transform.Position.Z - icon.Z)));
        return Vector2.Distance(place.XY(), icon.XY()) < BubbleRadius;
    }

    void OnPointerUp(PointerEvent? pointer, int fingers)
    {
        if (!_isPressed || pointer is not { Identity: Touches.LeftButton }) return;
        _isPressed = false;
        var hasSteered = !_inputProvider.Required.WasCutShort;
        if (!hasSteered && !pointer.IsCancelled) Select(_bomb!);
    }

    void Select(ItemKeyProvider bomb)
    {
        var unit = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        if (bomb.GetCountInDefaultInventory() == 0 || !unit.SelectedBombKeys.Contains(bomb) || !unit.TrySetSelectedBombKey(bomb)) return;
        PlayerBombBlastrixUtility.StopAutoFireWith(bomb);
        StopRoutine(_routine);
        _itemRequiredBadge.SetActive(false);
    }
}
