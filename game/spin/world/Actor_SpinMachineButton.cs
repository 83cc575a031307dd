namespace Blastrix;

public interface ISpinMachineButton
{
    void ActivateButton(IActor requestingActor, Action onButtonClicked);
    void DeactivateButton();
}

/// <summary>
/// The button above a spin machine in the rock, shared by all of them. An energy cell flies into the machine to start it; the player
/// keeps it.
/// </summary>
public class Actor_SpinMachineButton : WorldButtonActor<ISpinMachineButton>, ISpinMachineButton
{
    /// <summary>Shown while the player has no cell to start the machine with.</summary>
    [Authored] SceneObject _cellMissing;
    IActor? _requestingActor;
    Action? _onButtonClicked;

    static bool HasCell => DefaultPlayerInventory.GetItemCount(DS_BlastrixCurrencyProvider.JokerFuelCellKey) > 0;

    public void ActivateButton(IActor requestingActor, Action onButtonClicked)
    {
        (_requestingActor, _onButtonClicked) = (requestingActor, onButtonClicked);
        ShowWhetherCellIsMissing();
        FollowingButton.Activate(requestingActor.MovementTransform);
    }

    public void DeactivateButton() => FollowingButton.Deactivate();

    protected override void OnBegin()
    {
        base.OnBegin();
        DefaultPlayerInventory.onItemChanged += OnItemChanged;
    }

    protected override void OnStop()
    {
        base.OnStop();
        DefaultPlayerInventory.onItemChanged -= OnItemChanged;
        DeactivateButton();
    }

    // The cells can change while the unit is at the machine.
    void OnItemChanged(string key, int count) => ShowWhetherCellIsMissing();

    void ShowWhetherCellIsMissing()
    {
        _cellMissing.SetActive(!HasCell);
        _button.IsInteractable = HasCell;
    }

    protected override void OnPressed()
    {
        if (!HasCell) return;
        // Another machine may take over the button during the flight.
        var onArrived = _onButtonClicked;
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            OrientatingArgs = new() { OrientateToCurve = true },
            ItemFlowArgs = new() { GivenItems = [new(DS_BlastrixCurrencyProvider.JokerFuelCellKey, 1)], SpawnCountRange = new(1, 2) },
            MovementArgs = new()
            {
                SpawnTransform = _button.transform,
                OptionalReachedTransform = _requestingActor!.MovementTransform,
                SplineType = CurveMotionSplineType.CurvedIfFlyingUpwardOtherwiseUShaped,
                ScaleType = CurveMotionScaleType.None,
                OnEnded = onArrived,
            },
        });
        DeactivateButton();
    }
}
