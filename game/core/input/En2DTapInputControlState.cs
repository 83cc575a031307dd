namespace Blastrix;

/// <summary>Steers a unit towards the point of the world under the finger.</summary>
public class En2DTapInputControlState : MonoStateComponent
{
    [Authored] DSGetter<DS_InputDataset> _inputDataset = new();
    [Authored] DSGetter<IInGameInputProvider> _inputProvider = DSGetter<IInGameInputProvider>.SingleGlobal();
    [Authored] DSGetter<DS_Canvas> _canvasDataset = new();
    /// <summary>Where the plane lies on which the finger points.</summary>
    [Authored] float _offset;
    /// <summary>Whether that plane faces the viewer instead of lying flat.</summary>
    [Authored] bool _isXYPlane;

    DS_InputDataset Input => _inputDataset.Data!;
    IInGameInputProvider Provider => _inputProvider.Data!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _inputProvider.GetDataSet(Actor);
        _inputDataset.GetDataSet(Actor);
        _canvasDataset.GetDataSet(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Provider.OnInputChanged += OnInputChanged;
        if (Provider.HasInput) OnPointerDown();
    }

    protected override void OnExit()
    {
        base.OnExit();
        Input.HasInput = false;
        Input.HasDirectionalInput = false;
        Provider.OnInputChanged -= OnInputChanged;
    }

    void OnInputChanged(bool hasInput)
    {
        if (hasInput) OnPointerDown();
        else OnPointerUp();
    }

    void OnPointerDown()
    {
        RegisterUpdate(UpdateMode.Update, UpdateInput);
        UpdateInput();
        Input.HasInput = true;
        Input.HasDirectionalInput = true;
        Input.Input = 1;
    }

    void OnPointerUp()
    {
        UnregisterUpdate(UpdateMode.Update, UpdateInput);
        Input.HasInput = false;
        Input.HasDirectionalInput = false;
    }

    void UpdateInput()
    {
        var canvas = _canvasDataset.Data!;
        var ray = canvas.Camera!.ScreenPointToRay(canvas.GetInputPosition().XY());
        var normal = _isXYPlane ? Vector3.UnitZ : Vector3.UnitY;
        Math3d.LinePlaneIntersection(out var point, ray.Origin, ray.Direction, normal, normal * _offset);

        var way = point - Actor.MovementTransform.Position;
        var distance = way.Length();
        Input.InputDirection = distance > 1e-5f ? way.XY() / distance : default;
        Input.InputWorldPosition = point;
    }
}
