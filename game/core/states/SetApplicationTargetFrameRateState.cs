namespace Blastrix;

/// <summary>Sets the application's frame rate. It is not reset on exit.</summary>
public class SetApplicationTargetFrameRateState : MonoStateComponent
{
    [Authored] int _targetFrameRate = 60;

    protected override void OnEnter()
    {
        base.OnEnter();
        App.TargetFrameRate = _targetFrameRate;
    }
}
