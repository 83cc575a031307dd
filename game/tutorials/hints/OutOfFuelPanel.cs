namespace Blastrix;

/// <summary>Highlights the ejected cell, then the energy bar, which is shown as empty during that time.</summary>
public class OutOfFuelPanel : PausingHintPanel
{
    const string FuelBarKey = "EnergyBar";
    /// <summary>As a share of the window's height, below the bars. A unit that falls leaves its cell behind, above the window.</summary>
    const float HighestFocus = 0.72f;

    [Authored] RectTransform _fuelInfoText, _fuelUiInfoText;
    [Authored] float _fuelInfoSpacing = 20;
    [Authored] float _focusMoveDuration = 0.35f;
    /// <summary>Added to the bar's size for the frame around it.</summary>
    [Authored] Vector2 _barMargin;
    Progressor? _emptiedGauge;
    float _initialProgressorValue;

    public static RectTransform? FuelBar =>
        GlobalDataSets.GetDataSet<DS_ItemFlyTransforms>().FlyTargetsAsTransforms.GetValueOrDefault(FuelBarKey) is [RectTransform bar, ..]
            ? bar : null;

    public Actor? LaunchedFuel { get; set; }

    protected override string TutorialName => "OutOfFuel_Panel";

    protected override IEnumerator Tutorial()
    {
        EmptyGauge();
        // Skip the cell if it is gone: the game is paused, so waiting for it would never end.
        if (LaunchedFuel.IsAlive() && LaunchedFuel.sceneObject.IsActive)
        {
            _fuelInfoText.sceneObject.SetActive(true);
            yield return WaitForButtonClick(FollowLaunchedFuel);
            _fuelInfoText.sceneObject.SetActive(false);
        }

        EmptyGauge();
        if (FuelBar is not { } bar) yield break;
        yield return MoveFocusRectToTarget(CenterOf(bar), bar.Size + _barMargin);
        _fuelUiInfoText.sceneObject.SetActive(true);
        PlaceTextBelowFocusRect(_fuelUiInfoText);
        yield return WaitForButtonClick();
    }

    protected override void Resume()
    {
        base.Resume();
        if (_emptiedGauge.IsAlive()) _emptiedGauge.SetValue(_initialProgressorValue, animated: true);
        _emptiedGauge = null;
    }

    void EmptyGauge()
    {
        if (_emptiedGauge is not null || FuelBar?.GetComponentsInChildren<Progressor>().LastOrDefault() is not { } gauge) return;
        (_emptiedGauge, _initialProgressorValue) = (gauge, gauge.TargetValue);
        gauge.SetValue(0, animated: true);
    }

    void FollowLaunchedFuel()
    {
        var screen = GlobalDataSets.GetDataSet<DS_Canvas>();
        if (LaunchedFuel.IsAlive() && screen.Camera is { } camera
            && ScreenPoints.TryWorldToCanvas(screen.Canvas, LaunchedFuel.MovementTransform.Position, camera, out var place))
            _focusRect.Position = place with { Y = Math.Min(place.Y, HighestFocus * Screen.Size.Y) };
        PlaceTextBelowFocusRect(_fuelInfoText);
    }

    IEnumerator MoveFocusRectToTarget(Vector3 center, Vector2 size)
    {
        var (fromCenter, fromSize) = (_focusRect.Position, _focusRect.SizeDelta);
        for (var elapsed = Clock.RealDelta; elapsed < _focusMoveDuration; elapsed += Clock.RealDelta)
        {
            var t = elapsed / _focusMoveDuration;
            var eased = t * t * (3 - 2 * t);
            (_focusRect.Position, _focusRect.SizeDelta) = (Vector3.Lerp(fromCenter, center, eased), Vector2.Lerp(fromSize, size, eased));
            yield return Wait.Frame;
        }
        (_focusRect.Position, _focusRect.SizeDelta) = (center, size);
    }

    void PlaceTextBelowFocusRect(RectTransform text)
    {
        var drop = _focusRect.Size.Y / 2 + _fuelInfoSpacing + (1 - text.Pivot.Y) * text.Size.Y;
        text.Position = _focusRect.TransformPoint(new(0, -drop, 0));
    }
}
