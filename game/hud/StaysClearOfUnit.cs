namespace Blastrix;

/// <summary>
/// Keeps a widget at one side of the window, and moves it to the other side while the unit is near, but not from under the mouse. The
/// camera stops at the map's edges, so the unit is not always in the middle.
/// </summary>
public class StaysClearOfUnit : Component
{
    const float FadeSeconds = 0.15f;
    /// <summary>How much further the unit must be away before the widget returns. Otherwise, it would jump to and fro.</summary>
    const float ExtraGap = 150;

    /// <summary>The free space between the widget and the unit, in which blasts are visible.</summary>
    [Authored] float _gap;
    /// <summary>The distance from the window's right edge when it is there.</summary>
    [Authored] float _rightMargin;
    static StaysClearOfUnit? _shown;

    CanvasGroup _group = null!;
    float _leftMargin;
    bool _isRight;

    static StaysClearOfUnit() => Statics.OnReset(() => _shown = null);

    public static bool IsAnyShown => _shown is not null;

    RectTransform Widget => (RectTransform)transform;

    protected override void WhenCreated()
    {
        _group = GetComponent<CanvasGroup>()!;
        _leftMargin = Widget.AnchoredPosition.X;
    }

    protected override void WhenEnabled()
    {
        _isRight = ShouldBeRight();
        Place();
        _group.Alpha = 1;
        _shown = this;
    }

    protected override void WhenDisabled() => _shown = null;

    protected override void WhenLateTicked()
    {
        var isWrong = _isRight != ShouldBeRight() && !IsPointed;
        if (!isWrong && _group.Alpha == 1) return;
        _group.Alpha = (_group.Alpha + Clock.RealDelta / (isWrong ? -FadeSeconds : FadeSeconds)).Clamp01();
        if (!isWrong || _group.Alpha > 0) return;
        _isRight = !_isRight;
        Place();
    }

    /// <summary>Whether a player who uses the mouse is about to click it.</summary>
    bool IsPointed => !Pointers.IsPlayedWithKeys && !Mouse.IsHeld()
        && Pointers.HitTest(Mouse.Position)?.transform.IsChildOf(transform) == true;

    bool ShouldBeRight()
    {
        var screen = GlobalDataSets.GetDataSet<DS_Canvas>();
        if (!BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive() || screen.Camera is not { } camera
            || !ScreenPoints.TryWorldToCanvas(screen.Canvas, BRIXPlayerHelper_Blastrix.MovementTransform.Position, camera, out var place))
            return _isRight;
        var window = Widget.ParentRect!;
        var unit = window.InverseTransformPoint(place).X - window.Rect.Min.X;
        return unit < _leftMargin + Widget.Rect.Width + _gap + (_isRight ? ExtraGap : 0);
    }

    void Place() => Widget.AnchoredPosition = Widget.AnchoredPosition with
    {
        X = _isRight ? Widget.ParentRect!.Rect.Width - _rightMargin - Widget.Rect.Width : _leftMargin,
    };
}
