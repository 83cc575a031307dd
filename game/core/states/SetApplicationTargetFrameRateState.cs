namespace Blastrix;

/// <summary>Sets the application's frame rate. It stays after the exit.</summary>
public class SetApplicationTargetFrameRateState : MonoStateComponent
{
    [Authored] int _targetFrameRate = 60;

    protected override void OnEnter()
    {
        base.OnEnter();
        App.TargetFrameRate = _targetFrameRate;
    }
}
