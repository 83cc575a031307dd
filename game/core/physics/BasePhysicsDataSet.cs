namespace Blastrix;

/// <summary>A body as a data set, whatever engine component it is.</summary>
public interface IRigidbodyDataset : IDataSet
{
    float Mass { get; set; }
    float Drag { get; set; }
    float AngularDrag { get; set; }
    Vector3 Velocity { get; set; }
    Vector3 Position { get; set; }
    bool IsStatic { get; set; }
    void MoveRotation(Quaternion rotation);
}

public interface IRigidbodyDataset2D : IRigidbodyDataset
{
    Body? Rigidbody { get; }
}

public interface IColliderDataset : IDataSet
{
    bool IsAllTrigger { get; set; }
    bool IsAllEnabled { get; set; }
}

public interface IColliderDataset2D : IColliderDataset
{
    Collider[] ColliderComponents { get; }
}

public interface IPhysicsComponentsDataset2D : IRigidbodyDataset2D, IColliderDataset2D;

/// <summary>
/// The body and colliders of an actor, for everything that moves units, bombs and enemies. Fields that content leaves out are found on the
/// object that the actor moves.
/// </summary>
public class BasePhysicsDataSet : DataSet, IPhysicsComponentsDataset2D
{
    [Authored] Body? _rigidbody;
    public Collider? Collider;
    public CircleCollider? CircleCollider;
    public BoxCollider? BoxCollider;
    public CapsuleCollider? CapsuleCollider;
    public PolygonCollider? PolygonCollider;
    public Collision2DEnterCollector? Collision2DCollector;
    public Trigger2DCollector? Trigger2DCollector;
    [Authored] Collider[] _colliderComponents = [];

    /// <summary>While this list has entries, detection areas ignore the actor.</summary>
    public List<object> ActorDetectingAreaInvisibleRequesters { get; } = [];

    public virtual Body? Rigidbody => _rigidbody;
    public virtual float Mass { get => _rigidbody!.Mass; set => _rigidbody!.Mass = value; }
    public virtual float Drag { get => _rigidbody!.Drag; set => _rigidbody!.Drag = value; }
    public virtual float AngularDrag { get => _rigidbody!.AngularDrag; set => _rigidbody!.AngularDrag = value; }
    public virtual Vector3 Velocity { get => _rigidbody!.Velocity.XYZ(); set => _rigidbody.SetVelocity(value.XY()); }
    public virtual Vector3 Position { get => _rigidbody!.Position.XYZ(); set => _rigidbody!.Position = value.XY(); }
    public virtual bool IsStatic { get => _rigidbody!.IsStatic; set => _rigidbody!.Type = value ? BodyType.Static : BodyType.Dynamic; }
    public virtual void MoveRotation(Quaternion rotation) => _rigidbody!.MoveRotation(rotation);

    public virtual Collider[] ColliderComponents => _colliderComponents;
    public virtual bool IsAllTrigger { get => Collider!.IsTrigger; set => Collider!.IsTrigger = value; }
    public virtual bool IsAllEnabled { get => Collider!.enabled; set => Collider!.enabled = value; }

    protected override void OnConfigureEditorData(IActor actor)
    {
        base.OnConfigureEditorData(actor);
        var moved = actor.MovementTransform.sceneObject;
        _rigidbody ??= moved.GetComponent<Body>();
        Collider ??= moved.GetComponent<Collider>();
        CircleCollider ??= moved.GetComponent<CircleCollider>();
        BoxCollider ??= moved.GetComponent<BoxCollider>();
        CapsuleCollider ??= moved.GetComponent<CapsuleCollider>();
        PolygonCollider ??= moved.GetComponent<PolygonCollider>();
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IRigidbodyDataset>(context);
        BindField<IRigidbodyDataset2D>(context);
        BindField<IPhysicsComponentsDataset2D>(context);
        BindField<IColliderDataset>(context);
    }
}

/// <summary>The body's velocities at the end of the last frame, so that they are still known after an impact has stopped it.</summary>
public class BasePhysicsStatsDataset : DataSet
{
    public Vector3 LatestVelocity { get; set; }
    /// <summary>In degrees per second.</summary>
    public float LatestAngularSpeed { get; set; }
}

public class BasePhysicsManifest : MBDataSetManifest
{
    [Authored] DSInstaller<BasePhysicsDataSet> _basePhysicsDataset = new();
    [Authored] DSInstaller<BasePhysicsStatsDataset> _physicsStats = new();

    protected override void OnConfigureEditorData(IActor? actor)
    {
        base.OnConfigureEditorData(actor);
        if (actor is null) return;
        _basePhysicsDataset.ConfigureEditorData(actor);
        _physicsStats.ConfigureEditorData(actor);
    }

    public override void OnInstallManifestData(IActor? actor)
    {
        _basePhysicsDataset.InstallField(actor);
        _physicsStats.InstallField(actor);
    }
}
