namespace Blastrix;

/// <summary>
/// Lets the developer test the defence units on balloons. G enters the platform, then switches to the next unit, and leaves after the last
/// one.
/// </summary>
public class DefenceRange : Component
{
    const int Charges = 500;
    const float RespawnSeconds = 1.5f;

    [Authored] Actor _platform;
    /// <summary>The platform's state that reads the joystick.</summary>
    [Authored] MonoStateComponent _manned;
    [Authored] Transform _seat;
    /// <summary>The parent of the targets; the camera looks at it.</summary>
    [Authored] Transform _targets;
    [Authored] GenericKey _camera;
    [Authored] ItemKeyProvider[] _units = [];
    [Authored] ItemKeyProvider _ammunition;
    [Authored] MovementLease _lease = new();

    IVar<ItemKeyProvider> MountedUnit => _platform.GetDataSet<IVar<ItemKeyProvider>>();

    protected override void WhenEnabled() => this.SetInterval(RespawnTargets, RespawnSeconds);
    protected override void WhenDisabled() => _lease.Dispose();

    protected override void WhenTicked()
    {
        if (!_platform.IsRunning || !BrixGameStateProvider.IsPlayerReleased) _lease.Dispose();
        else if (Keyboard.WasPressed(Key.G)) NextUnit();
    }

    void NextUnit()
    {
        var next = _manned.IsRunning ? Array.IndexOf(_units, MountedUnit.Value) + 1 : 0;
        _lease.Dispose();
        if (next == _units.Length) return;
        MountedUnit.Value = _units[next];
        _ammunition.SetToDefaultInventory(Charges);
        _lease.Man(BRIXPlayerHelper_Blastrix.BlastrixActor!, _platform, _manned, _seat, _targets);
        _lease.ChangeCamera(_camera);
    }

    void RespawnTargets()
    {
        foreach (var target in _targets.Children) target.sceneObject.SetActive(true);
    }
}
