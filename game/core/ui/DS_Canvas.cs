namespace Blastrix;

/// <summary>
/// A canvas, and the way onto it: for a point of the world, the screen or the finger it answers with the world position at
/// which a UI transform stands over it.
/// </summary>
public class DS_Canvas : DataSet
{
    public Canvas Canvas;
    Camera? _camera;
    bool _isInstalled;

    public RectTransform CanvasRect { get; private set; } = null!;

    /// <summary>The camera that sees the world behind the canvas.</summary>
    public Camera? Camera => _camera.IsAlive() ? _camera : _camera = Canvas.Camera.IsAlive() ? Canvas.Camera : Camera.Main;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _isInstalled = true;
        CanvasRect = Canvas.Rect;
    }

    /// <summary>The data set also works before anyone has installed it.</summary>
    public void EnsureInstalled()
    {
        if (!_isInstalled) OnInitializeData(Actor);
    }

    public Vector3 GetWorldToCanvasOrientatedWorldPosition(Vector3 worldPosition, Camera? camera = null)
    {
        camera ??= Camera;
        return GetScreenToCanvasOrientatedWorldPosition(camera!.WorldToScreenPoint(worldPosition).XY(), camera);
    }

    public Vector3 GetScreenToCanvasOrientatedWorldPosition(Vector2 screenPoint, Camera? camera = null) =>
        GetLocalToWorldPosition(GetScreenToLocalPoint(screenPoint.XYZ(), camera));

    /// <summary>The point of the canvas, seen from its middle, under a screen point.</summary>
    public Vector3 GetScreenToLocalPoint(Vector3 screenPoint, Camera? camera = null)
    {
        EnsureInstalled();
        return ScreenPoints.TryToLocal(CanvasRect, screenPoint.XY(), camera ?? Camera, out var local)
            ? local.XYZ()
            : screenPoint - Screen.Center.XYZ();
    }

    public Vector3 GetLocalToWorldPosition(Vector3 localPosition)
    {
        EnsureInstalled();
        return CanvasRect.TransformPoint(localPosition);
    }

    /// <summary>The line of sight through a point of the canvas.</summary>
    public Ray GetLocalPointToRay(Vector3 localPoint)
    {
        var place = GetLocalToWorldPosition(localPoint);
        // A canvas on the screen stands in screen points itself.
        return Camera!.ScreenPointToRay((Canvas.IsInWorld ? Camera.WorldToScreenPoint(place) : place).XY());
    }

    /// <summary>The first finger on the screen, or the mouse.</summary>
    public Vector3 GetInputPosition() => Touches.PointerPosition.XYZ();

    public Vector3 GetCanvasLocalInputPosition() => GetScreenToLocalPoint(GetInputPosition());

    public Vector3 GetCanvasInputPosition() => GetLocalToWorldPosition(GetCanvasLocalInputPosition());
}

public class MNF_Canvas : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_Canvas> _canvasDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _canvasDataset.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_canvasDataset];
}
