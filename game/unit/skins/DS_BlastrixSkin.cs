namespace Blastrix;

/// <summary>How far the parts of a skin stand out.</summary>
public enum ShellVisualPartsStatus { SnappedToMax = 0, SnappedToMin = 1, Dynamic = 2, SnappedToMiddle = 3 }

/// <summary>The body of a unit. In a run its parts feel for the rock; whoever animates the unit snaps them to a fixed distance.</summary>
public class DS_BlastrixSkin : DataSet
{
    public class BlastrixModelPart
    {
        /// <summary>A dynamic part has its origin where it touches the rock, and its parent has its origin in the unit's centre.</summary>
        public Transform Part;
        /// <summary>What glows when a bomb heats the unit.</summary>
        public BlastrixVisualPart[] VisualParts = [];
        public bool IsDynamicPart;
        /// <summary>The direction in which it slides, in its parent's space.</summary>
        public Vector2 PartDirection;
        public float MinMovement, MaxMovement;
        /// <summary>The spread of the probing rays, in degrees.</summary>
        public float PartRayAngle = 4;
        /// <summary>How fast it slides when it is free, and when it touches rock.</summary>
        public float RePositionSpeed = 8, HitPositionSpeed = 30;
        [RunTime] public float TargetDistance, CurrentSpeed;
        public bool LaunchOnDie;
        /// <summary>The piece that flies off: an inactive child of the part, with a body.</summary>
        public SceneObject? LaunchedSceneObject;
        public SceneObject[] DeactivatedSceneObjectsOnLaunch = [];

        /// <summary>The authored local poses of the piece and of what is hidden while it is away.</summary>
        public Dictionary<SceneObject, (Vector3 Position, Quaternion Rotation, Vector3 Scale)> InitialPositions { get; private set; } = [];

        public void GenerateInitialPositions()
        {
            if (!LaunchOnDie) return;
            InitialPositions = DeactivatedSceneObjectsOnLaunch.Append(LaunchedSceneObject!)
                .ToDictionary(piece => piece, piece => (piece.transform.LocalPosition, piece.transform.LocalRotation, piece.transform.LocalScale));
        }
    }

    public SawBlades? SawBlades;
    public BlastrixModelPart[] ShellVisualParts = [];
    [Authored] ShellVisualPartsStatus _status;

    /// <summary>The skin, the old status and the new one.</summary>
    public event Action<IActor, ShellVisualPartsStatus, ShellVisualPartsStatus>? onStatusChanged;

    public ShellVisualPartsStatus Status { get => _status; set => Change(ref _status, value, onStatusChanged); }

    /// <summary>The unit is drawn upright over its rolling body. While anybody is listed here, it is drawn as it is turned.</summary>
    public HashSet<object> TurnRequesters { get; } = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        foreach (var part in ShellVisualParts) part.GenerateInitialPositions();
    }

    /// <summary>Lets the requester turn the unit visibly, starting from upright so that the picture does not jump.</summary>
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
