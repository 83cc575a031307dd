namespace Blastrix;

/// <summary>A block of the gear puzzle: with a gear, plain, or the invisible one in the empty cell.</summary>
public class Block : Component, IPointerClick
{
    [Authored] Image _background;
    /// <summary>Lies above all blocks, since its teeth reach over the next ones.</summary>
    [Authored] Transform _gear;
    /// <summary>The part of the gear that turns, and the one that does not.</summary>
    [Authored] SceneObject _gearIcon, _gearNoSpin;
    /// <summary>Shown while the gear is driven.</summary>
    [Authored] SceneObject _light;
    static readonly Color _gearColor = new(0.75f, 0.75f, 0.85f), _plainColor = new(0.95f, 0.95f, 0.95f);
    GearMatchController _matchController = null!;
    Routine? _slide;

    public int x { get; set; }
    public int y { get; set; }
    public bool isGear { get; private set; }
    public bool isEmpty { get; private set; }
    public bool isPowered { get; set; }
    /// <summary>1 for the gear next to the source, one more for each further gear, and -1 if it is not driven.</summary>
    public int chainDepth { get; set; } = -1;

    RectTransform Rect => (RectTransform)transform;
    Vector2 Goal => Rect.SizeDelta * new Vector2(x, y);

    public void Init(int gridX, int gridY, bool gear, bool empty, GearMatchController matchController, float size)
    {
        (x, y, isGear, isEmpty, _matchController) = (gridX, gridY, gear, empty, matchController);
        Rect.SetAnchors(Vector2.Zero, Vector2.Zero);
        Rect.Pivot = Vector2.Zero;
        Rect.SizeDelta = new(size);
        UpdatePosition(animate: false);

        _background.enabled = !empty;
        _background.Color = gear ? _gearColor : _plainColor;
        _gearIcon.SetActive(gear);
        _gearNoSpin.SetActive(gear);
        _gear.SetParent(matchController.GearLayer);
    }

    protected override void WhenLateTicked() => _gear.Position = transform.TransformPoint((Rect.SizeDelta / 2).XYZ());

    protected override void WhenDestroyed()
    {
        if (_gear.IsAlive()) _gear.sceneObject.Destroy();
    }

    public void UpdatePosition(bool animate)
    {
        StopRoutine(_slide);
        if (animate) _slide = StartRoutine(Slide());
        else Rect.AnchoredPosition = Goal;
    }

    IEnumerator Slide()
    {
        var start = Rect.AnchoredPosition;
        var duration = _matchController.GridMoveSpeed > 0 ? 1 / _matchController.GridMoveSpeed : 0.2f;
        for (var elapsed = 0f; elapsed < duration; elapsed += Clock.PanelDelta)
        {
            Rect.AnchoredPosition = Vector2.Lerp(start, Goal, elapsed / duration);
            yield return Wait.Frame;
        }
        Rect.AnchoredPosition = Goal;
        _matchController.CheckConnections();
    }

    public void ShowPower() => _light.SetActive(isPowered);

    public void SyncRotation(float sourceAngle, bool sourceClockwise, float syncOffset)
    {
        if (isPowered)
            _gearIcon.transform.LocalRotation = Rotations.AboutZ(GearMatchController.AngleInChain(sourceAngle, chainDepth, sourceClockwise,
                syncOffset));
    }

    public void ResetRotation()
    {
        _gearIcon.transform.LocalRotation = Quaternion.Identity;
        chainDepth = -1;
    }

    void IPointerClick.OnPointerClick(PointerEvent pointer)
    {
        if (!isEmpty && !_matchController.IsGameOver) _matchController.TryMoveBlock(this);
    }
}

/// <summary>A gear beside the board: the one that always turns, or the one that must be driven.</summary>
public class ExternalGear : Component
{
    [Authored] Image _iconImage, _cap;
    [Authored] Transform _iconTransform;
    [Authored] Sprite _sourceGear, _sourceCap, _targetGear, _targetCap, _poweredCap;
    float _speed, _syncOffset;

    public bool IsPowered { get; private set; }
    public bool IsSource { get; private set; }
    public bool IsClockwise { get; private set; }

    public void Init(bool isSource, float size, bool clockwise, float speed, float syncOffset)
    {
        (IsSource, IsClockwise, _speed, _syncOffset) = (isSource, clockwise, speed, syncOffset);
        _iconImage.Sprite = isSource ? _sourceGear : _targetGear;
        ((RectTransform)transform).SetAnchors(Vector2.Zero, Vector2.Zero);
        ((RectTransform)transform).SizeDelta = new(size);
        SetPowered(isSource);
    }

    public void SetPosition(Vector2 position) => ((RectTransform)transform).AnchoredPosition = position;

    public void SetPowered(bool isPowered)
    {
        IsPowered = isPowered;
        _cap.Sprite = IsSource ? _sourceCap : isPowered ? _poweredCap : _targetCap;
    }

    /// <summary>Turns the gear by one frame, by itself.</summary>
    public void SetRotationEnabled(bool enabled)
    {
        if (enabled) _iconTransform.LocalRotation *= Rotations.AboutZ(Clock.Delta * (IsClockwise ? -_speed : _speed));
    }

    public float GetCurrentAngle() => (Rotations.ToEuler(_iconTransform.LocalRotation).Z + 360) % 360;

    public void SyncRotation(float sourceAngle, int chainDepth)
    {
        if (IsPowered) _iconTransform.LocalRotation =
            Rotations.AboutZ(GearMatchController.AngleInChain(sourceAngle, chainDepth, IsClockwise, _syncOffset));
    }
}
