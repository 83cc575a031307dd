namespace Blastrix;

/// <summary>The base of states that steer a unit by the fingers on the play area, from the first one down to the last one up.</summary>
public abstract class FingerSteeringState : MonoStateComponent
{
    [Authored] DSGetter<DS_InputDataset> _inputDataset = new();
    [Authored] DSGetter<IInGameInputProvider> _inputProvider = DSGetter<IInGameInputProvider>.SingleGlobal();
    [Authored] DSGetter<DS_Canvas> _canvasDataset = new();

    protected DS_InputDataset Input => _inputDataset.Data!;
    protected IInGameInputProvider Provider => _inputProvider.Data!;
    protected DS_Canvas Canvas => _canvasDataset.Data!;

    protected abstract void OnPointerDown();
    protected abstract void OnPointerUp();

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
        Provider.OnInputChanged -= OnInputChanged;
    }

    void OnInputChanged(bool hasInput)
    {
        if (hasInput) OnPointerDown();
        else OnPointerUp();
    }
}
