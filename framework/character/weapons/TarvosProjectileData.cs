/*
 * Passes each write of the three actor references to Change, together with the backing field and
 * that property's own event.
 */
namespace Norvane;

/// <summary>A projectile's source and target. Set by the code that fires it.</summary>
[Toolkit]
public class TarvosProjectileData : DataSet
{
    /// <summary>
    /// All three are null until assigned.
    /// </summary>
    IActor? _shooterSource, _weapon, _target;

    public event Action<IDataSetContext?, IActor?, IActor?>? onShooterSourceChanged;
    public event Action<IDataSetContext?, IActor?, IActor?>? onWeaponChanged;
    public event Action<IDataSetContext?, IActor?, IActor?>? onTargetChanged;

    public IActor? ShooterSource { get => _shooterSource; set => Change(ref _shooterSource, value, onShooterSourceChanged); }
    public IActor? Weapon { get => _weapon; set => Change(ref _weapon, value, onWeaponChanged); }
    public IActor? Target { get => _target; set => Change(ref _target, value, onTargetChanged); }
    /// <summary>
    /// Unlike the references, this has no change event, so readers must fetch it themselves.
    /// </summary>
    public Vector3 InitialAssignedVelocity { get; set; }
}
