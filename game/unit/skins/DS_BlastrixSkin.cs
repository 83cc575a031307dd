namespace Blastrix;

/// <summary>How far the parts of a skin are extended.</summary>
public enum ShellVisualPartsStatus { SnappedToMax = 0, SnappedToMin = 1, Dynamic = 2, SnappedToMiddle = 3 }

/// <summary>
/// The visible body of a unit. During a run its parts extend until they touch rock. Animations set them to a fixed distance.
/// </summary>
public class DS_BlastrixSkin : DataSet
{
    public class BlastrixModelPart
    {
        /// <summary>A dynamic part's origin is where it touches the rock, and its parent's origin is the unit's centre.</summary>
        public Transform Part;
        /// <summary>The parts that glow when a bomb heats the unit.</summary>
        public BlastrixVisualPart[] VisualParts = [];
        public bool IsDynamicPart;
        /// <summary>The direction in which it extends, in its parent's space.</summary>
        public Vector2 PartDirection;
        public float MinMovement, MaxMovement;
        /// <summary>The angle between the outer rays, in degrees.</summary>
        public float PartRayAngle = 4;
        /// <summary>Its speed when it is free, and when it touches rock.</summary>
        public float RePositionSpeed = 8, HitPositionSpeed = 30;
        [RunTime] public float TargetDistance, CurrentSpeed;
        public bool LaunchOnDie;
        /// <summary>The fragment that flies off: an inactive child of the part, with a body.</summary>
        public SceneObject? LaunchedSceneObject;
        public SceneObject[] DeactivatedSceneObjectsOnLaunch = [];

        /// <summary>The original local poses of the fragment and of the objects that it replaces.</summary>
        public Dictionary<SceneObject, (Vector3 Position, Quaternion Rotation, Vector3 Scale)> InitialPositions { get; private set; } = [];

        public void GenerateInitialPositions()
        {
            if (!LaunchOnDie) return;
            InitialPositions = DeactivatedSceneObjectsOnLaunch.Append(LaunchedSceneObject!)
                .ToDictionary(piece => piece,
                    piece => (piece.transform.LocalPosition, piece.transform.LocalRotation, piece.transform.LocalScale));
        }
    }

    public SawBlades? SawBlades;
    public BlastrixModelPart[] ShellVisualParts = [];
    [Authored] ShellVisualPartsStatus _status;

    /// <summary>Arguments: skin, old status, new status.</summary>
    public event Action<IActor, ShellVisualPartsStatus, ShellVisualPartsStatus>? onStatusChanged;

    public ShellVisualPartsStatus Status { get => _status; set => Change(ref _status, value, onStatusChanged); }

    /// <summary>
    /// The unit is drawn upright, although its body rolls. While this set has entries, it is drawn with its real rotation.
    /// </summary>
    public HashSet<object> TurnRequesters { get; } = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        foreach (var part in ShellVisualParts) part.GenerateInitialPositions();
    }

    /// <summary>Shows the unit's rotation from now on. It starts upright, so that the sprite does not jump.</summary>
    public void BeginTurning(object requester, Body body)
    {
        TurnRequesters.Add(requester);
        (body.Rotation, body.AngularVelocity) = (0, 0);
        Actor!.MovementTransform.LocalRotation = Quaternion.Identity;
    }

    public void EndTurning(object requester) => TurnRequesters.Remove(requester);
}

public class MNF_BlastrixSkin : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BlastrixSkin> _shellVisualParts = new();

    public override void OnInstallManifestData(IActor? actor) => _shellVisualParts.InstallField(actor);
}
