namespace Blastrix;

/// <summary>Who may drive the unit before whom.</summary>
public enum MovementModulePriority { Base = 0, Rune = 10, Ability = 20, Bomb = 30, Effect = 40, GameMode = 50 }

/// <summary>
/// One way to move the unit: its own crawl, a bomb that carries it, a hook that pulls it. Only one drives at a time, and it
/// moves the body only while <see cref="IsControlling"/> and not <see cref="IsMovementFrozen"/>.
/// </summary>
public class DS_BlastrixMovementModule : DataSet
{
    public MovementModulePriority ModulePriority;
    /// <summary>Orders the modules of one kind.</summary>
    public int PriortyOffset;
    /// <summary>Fuel drained in a second of steering; 0 moves for nothing.</summary>
    public float FuelConsumption = 2;
    bool _isControlling;

    /// <summary>Its actor, the old value, the new one.</summary>
    public event Action<IActor?, bool, bool>? onIsControllingChanged;
    /// <summary>Another module, the one given, took the unit over.</summary>
    public Action<IActor>? onMovementModuleOverridenByOther;

    public int Priority => (int)ModulePriority + PriortyOffset;
    public Vector2 LastAppliedForce { get; set; }
    /// <summary>Where it pushes the unit; zero while it rests.</summary>
    public Vector2 AppliedVelocityDirection { get; set; }
    public bool IsMovementFrozen { get; set; }

    public bool IsControlling { get => _isControlling; set => Change(ref _isControlling, value, onIsControllingChanged); }
}

public class MNF_BlastrixMovementModule : TemplateSingleDataManifest<DS_BlastrixMovementModule>;
