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
    IActor? _requestingActor;
    Action? _onButtonClicked;

    public void ActivateButton(IActor requestingActor, Action onButtonClicked)
    {
        (_requestingActor, _onButtonClicked) = (requestingActor, onButtonClicked);
        FollowingButton.Activate(requestingActor.MovementTransform);
    }

    public void DeactivateButton() => FollowingButton.Deactivate();

    protected override void OnStop()
    {
        base.OnStop();
        DeactivateButton();
    }

    protected override void OnPressed()
    {
        if (DefaultPlayerInventory.GetItemCount(DS_BlastrixCurrencyProvider.JokerFuelCellKey) < 1)
        {
            _button.transform.LocalScale = Vector3.One;
            _button.transform.PunchScale(new(-0.1f), 0.2f, vibrato: 5, elasticity: 1);
            return;
        }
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
