namespace Blastrix;

/// <summary>
/// A canvas, with conversions from world, screen and pointer positions to the world position that a UI transform needs to appear there.
/// </summary>
public class DS_Canvas : DataSet
{
    public Canvas Canvas;
    Camera? _camera;
    bool _isInstalled;

    public RectTransform CanvasRect { get; private set; } = null!;

    /// <summary>The camera that shows the world behind the canvas.</summary>
    public Camera? Camera => _camera.IsAlive() ? _camera : _camera = Canvas.Camera.IsAlive() ? Canvas.Camera : Camera.Main;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _isInstalled = true;
        CanvasRect = Canvas.Rect;
    }

    /// <summary>Makes the data set usable before it is installed.</summary>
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

    /// <summary>Converts a screen point to a point on the canvas, relative to its centre.</summary>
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

    /// <summary>Returns the camera's ray through a point on the canvas.</summary>
    public Ray GetLocalPointToRay(Vector3 localPoint)
    {
        var place = GetLocalToWorldPosition(localPoint);
        // On a screen-space canvas, positions already are screen points.
        return Camera!.ScreenPointToRay((Canvas.IsInWorld ? Camera.WorldToScreenPoint(place) : place).XY());
    }

    /// <summary>The position of the first finger or of the mouse.</summary>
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
