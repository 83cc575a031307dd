namespace Blastrix;

/// <summary>The one button that all ability machines share. Only the machine that showed it last can hide it.</summary>
public interface IAbilityGainMachineButtonController
{
    void Show(Transform requestTransform, Action onClicked);
    void Hide(Transform requestTransform);
}

public class Actor_AbilityGainMachineButton : Actor, IAbilityGainMachineButtonController
{
    [Authored] Button _button = null!;
    Transform? _requestTransform;
    Action? onClicked;

    IWorldTransformFollowingButton FollowingButton => GetDataSet<IWorldTransformFollowingButton>();

    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        InitializeIfNot();
        BeginIfNot();
    }

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        StopIfNot();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        DataSetRegistry<IAbilityGainMachineButtonController>.ShareData(this);
        _button.Clicked += OnButtonClicked;
    }

    protected override void OnStop()
    {
        base.OnStop();
        DataSetRegistry<IAbilityGainMachineButtonController>.UnShareData(this);
        _button.Clicked -= OnButtonClicked;
        (_requestTransform, onClicked) = (null, null);
    }

    public void Show(Transform requestTransform, Action onClicked)
    {
        (_requestTransform, this.onClicked) = (requestTransform, onClicked);
        FollowingButton.Activate(requestTransform);
    }

    public void Hide(Transform requestTransform)
    {
        if (requestTransform != _requestTransform) return;
        (_requestTransform, onClicked) = (null, null);
        FollowingButton.Deactivate();
    }

    void OnButtonClicked() => onClicked?.Invoke();
}
