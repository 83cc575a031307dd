/*
 * Adds flash, cartridge case and sound to a gun's shots. GunShotListenerState subscribes to the
 * gun's shot event for as long as the state runs and passes each shot to OnShot, the one method
 * its subclasses fill in. MachineGunTextureSwapState stands apart: it reacts to no shot and runs
 * on the time since its entry.
 */
namespace Blastrix;

/// <summary>Base class for states that add an effect to each shot of a gun.</summary>
public abstract class GunShotListenerState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BlastrixUsableItemLauncherGun> _gunDataset = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        // Kept in a local so that the handler is removed from the same gun.
        var gun = _gunDataset.Required;
        gun.OnShootWillStartWithDirection += OnShot;
        UntilExit(() => gun.OnShootWillStartWithDirection -= OnShot);
        // Ends routines that subclasses start in OnShot, such as a flash that still follows the
        // muzzle.
        UntilExit(StopAllRoutines);
    }

    protected abstract void OnShot(Vector3 direction);
}

public class State_BrixItemLauncherGun_Muzzle : GunShotListenerState
{
    [Authored, Resolved] DSGetter<DS_BlastrixUsableItemLauncher> _gunDisplayDataset = new();
    [Authored] SceneObject _muzzleParticle;
    /// <summary>Shots that follow sooner than this get no flash.</summary>
    [Authored] float _minMuzzleTime;
    float _lastMuzzleTime;

    protected override void OnShot(Vector3 direction)
    {
        // Time is measured from the last flash, not the last shot. With a minimum of 0.1, shots at
        // 1.00, 1.06 and 1.12 give flashes at 1.00 and 1.12.
        if (Clock.Now - _lastMuzzleTime <= _minMuzzleTime) return;
        _lastMuzzleTime = Clock.Now;
        StartRoutine(GunShots.FlashMuzzle(GOPool!, _muzzleParticle, _gunDisplayDataset.Required));
    }
}

/// <summary>
/// Throws out a cartridge case per shot. It starts with the velocity of the final user, so that it
/// does not fall behind a moving unit.
/// </summary>
public class State_BrixItemLauncherGun_AmmoParticle : GunShotListenerState
{
    [Authored, Resolved] DSGetter<DS_BlastrixUsableItemLauncher> _gunDisplayDataset = new();
    [Authored, Resolved] DSGetter<IRigidbodyDataset2D> _playerPhysics = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    public SceneObject AmmoParticle;
    /// <summary>
    /// The axes are swapped in use: (1, -2) gives a sideways speed of -2 and a vertical one between
    /// -1 and 1, both added to the unit's velocity.
    /// </summary>
    public Vector2 AmmoParticleSpeedOffset;

    protected override void OnShot(Vector3 direction) =>
        GunShots.EjectShell(GOPool!, AmmoParticle, _gunDisplayDataset.Required, _playerPhysics.Required.Velocity.XY(),
            AmmoParticleSpeedOffset);
}

public class State_BrixItemLauncherGun_Sound : GunShotListenerState
{
    [Authored, Resolved] DSGetter<BrixSoundDataSet> _soundDataset = new();

    protected override void OnShot(Vector3 direction) => _soundDataset.Required.PlayRandom(1);
}

/// <summary>Makes a barrel look as if it spins, by switching its material between two textures.</summary>
public class MachineGunTextureSwapState : MonoStateComponent
{
    static readonly int _baseMap = PropertyId.Of("_BaseMap");

    [Authored] Texture _texture1;
    [Authored] Texture _texture2;
    [Authored] Material _material;
    /// <summary>Speed of the change per 1/60 second, by seconds since entry.</summary>
    [Authored] AnimationCurve _textureSwapSpeed = AnimationCurve.Linear(0, 1, 1, 1);
    [Authored] float _changeValue = 1;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(SwapRoutine());
        UntilExit(StopAllRoutines);
    }

    IEnumerator SwapRoutine()
    {
        var (current, elapsed, progress) = (_texture1, 0f, 0f);
        while (true)
        {
            yield return Wait.Frame;
            elapsed += Clock.Delta;
            // Independent of the frame rate: at speed 1 a frame of 1/60 second adds 1, one of 1/30
            // second adds 2.
            progress += _textureSwapSpeed.Evaluate(elapsed) * Clock.Delta * 60;
            // With a change value of 1, a speed of 0.25 swaps at every fourth frame of 1/60
            // second. Any excess is dropped at the swap, so there is at most one swap per frame.
            if (progress < _changeValue) continue;
            (current, progress) = (current == _texture1 ? _texture2 : _texture1, 0);
            _material.SetTexture(_baseMap, current);
        }
    }
}
