namespace Blastrix;

/// <summary>Shows arrows at the window's edge for targets outside the view. The blueprint points up.</summary>
public class ACM_ScreenIndicatorArrowsController : IndicatorArrowsController
{
    [Authored] RectTransform _screenContainer;
    [Authored] float _screenEdgePadding = 50;
    Camera? _camera;

    protected override NavigationAssistType Kind => NavigationAssistType.HorizontalIndicatorArrowOnScreen;
    protected override Transform ArrowParent => _screenContainer;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _camera = Camera.Main;
        _playerTransform = BRIXPlayerHelper_Blastrix.MovementTransform;
        StartPointing();
    }

    protected override void Place(SceneObject arrow, Vector3 target)
    {
        if ((_camera.OrNull() ?? Camera.Main) is not { } camera) return;
        var seen = camera.WorldToScreenPoint(target);
        var (center, isBehind) = (Screen.Size / 2, seen.Z < 0);
        var way = isBehind ? center - seen.XY() : seen.XY() - center;
        var reach = center - new Vector2(_screenEdgePadding);
        arrow.SetActive(isBehind || MathF.Abs(way.X) > reach.X || MathF.Abs(way.Y) > reach.Y);
        if (!arrow.ActiveSelf) return;

        var direction = DirectionOf(way);
        var distance = MathF.Min(Steps(reach.X, direction.X), Steps(reach.Y, direction.Y));
        arrow.transform.Position = (center + direction * distance).XYZ();
        arrow.transform.Rotation = TurnedBy(MathF.Atan2(-direction.X, direction.Y));
    }

    static float Steps(float reach, float step) => MathF.Abs(step) > 0.001f ? reach / MathF.Abs(step) : float.MaxValue;
}
