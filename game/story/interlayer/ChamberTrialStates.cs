namespace Blastrix;

/// <summary>Puts the unit on a launch platform and lets the player control the launcher, until the state exits or the unit dies.</summary>
public class State_ManLauncher : MonoStateComponent
{
    const int Charges = 500;

    [Authored] Actor _platform;
    /// <summary>The platform's state that reads the joystick.</summary>
    [Authored] MonoStateComponent _manned;
    [Authored] Transform _seat;
    /// <summary>The camera's target during that time.</summary>
    [Authored] Transform _view;
    [Authored] MovementLease _lease = new();
    /// <summary>If not empty, the platform gets another gun for each wave of the spawner.</summary>
    [Authored] ItemKeyProvider[] _gunsOfWaves = [];
    /// <summary>The ammunition that some of the guns need.</summary>
    [Authored] ItemKeyProvider? _ammunition;
    [Authored] EventField<string> _textNotificationEvent = new();

    public Transform Platform => _platform.transform;

    protected override void OnEnter()
    {
        base.OnEnter();
        UntilExit(_lease.Dispose);
        if (_gunsOfWaves.Length > 0)
            foreach (var wave in Actor.GetDataSet<DS_EnemySpawner>().SpawnWaves)
            {
                wave.OnWaveStart += Mount;
                UntilExit(() => wave.OnWaveStart -= Mount);
            }
        RegisterUpdate(UpdateMode.Update, FollowHealth);
    }

    // Leaving the platform makes the unit enter it again in the next frame, with the new gun.
    void Mount(EnemySpawnWave wave)
    {
        var gun = _gunsOfWaves[Actor.GetDataSet<DS_EnemySpawner>().SpawnWaves.IndexOf(wave) % _gunsOfWaves.Length];
        _lease.Dispose();
        _platform.GetDataSet<IVar<ItemKeyProvider>>().Value = gun;
        _ammunition?.SetToDefaultInventory(Charges);
        _textNotificationEvent.Raise(Actor, gun.GetItemName());
    }

    // If the unit is revived, it enters the platform again.
    void FollowHealth()
    {
        if (!IsRunning || BRIXPlayerHelper_Blastrix.BlastrixActor is not { } unit || !unit.IsAlive()) return;
        if (unit.GetDataSet<INumericAttribute>().Current <= 0) _lease.Dispose();
        else if (!_manned.IsRunning) _lease.Man(unit, _platform, _manned, _seat, _view);
    }
}

/// <summary>Finishes its actor when something enters an area, such as the ring of a latch.</summary>
public class State_FinishOnTouch : MonoStateComponent
{
    [Authored] TriggerArea2D _area;

    protected override void OnEnter()
    {
        base.OnEnter();
        _area.onTriggerEnterEvent += OnTouched;
        UntilExit(() => _area.onTriggerEnterEvent -= OnTouched);
    }

    void OnTouched(Collider collider, IActor? actor) => Actor.CheckoutFinished("Touched");
}
