namespace Blastrix;

/// <summary>Modules with a higher priority get control of the unit first.</summary>
public enum MovementModulePriority { Base = 0, Rune = 10, Ability = 20, Bomb = 30, Effect = 40, GameMode = 50 }

/// <summary>
/// One way to move the unit: its own crawl, a bomb that carries it, a hook that pulls it. Only one module has control at a time, and it may
/// only move the body while <see cref="IsControlling"/> is true and <see cref="IsMovementFrozen"/> is false.
/// </summary>
public class DS_BlastrixMovementModule : DataSet
{
    public MovementModulePriority ModulePriority;
    /// <summary>The order of modules with the same priority.</summary>
    public int PriortyOffset;
    /// <summary>Fuel used per second of steering; 0 for none.</summary>
    public float FuelConsumption = 2;
    bool _isControlling;

    /// <summary>Arguments: the module's actor, old value, new value.</summary>
    public event Action<IActor?, bool, bool>? onIsControllingChanged;
    /// <summary>Called when another module, which is passed, has taken control.</summary>
    public Action<IActor>? onMovementModuleOverridenByOther;

    public int Priority => (int)ModulePriority + PriortyOffset;
    public Vector2 LastAppliedForce { get; set; }
    /// <summary>The direction in which it pushes the unit; zero at rest.</summary>
    public Vector2 AppliedVelocityDirection { get; set; }
    public bool IsMovementFrozen { get; set; }

    public bool IsControlling { get => _isControlling; set => Change(ref _isControlling, value, onIsControllingChanged); }
}

public class MNF_BlastrixMovementModule : TemplateSingleDataManifest<DS_BlastrixMovementModule>;
