namespace Blastrix;

/// <summary>A worm or bug that a bomb has released, and that digs through the rock for some time.</summary>
public class DS_BlastrixCreature : DataSet
{
    public Transform Head;
    /// <summary>Holds the particle system that plays while the head is in rock.</summary>
    public SceneObject DiggingParticle;
    /// <summary>Seconds between two bites, each of which is a small explosion.</summary>
    public float DigDelay = 0.1f;
    /// <summary>The distance of a bite from the head, along the head's right axis.</summary>
    public float PositionOffset;
    public bool IsUrgent;
    /// <summary>Its lifetime in seconds.</summary>
    public float WormActiveTime = 10;
    /// <summary>True if the head is drawn from the side, facing right; false if it is drawn from above, facing up.</summary>
    public bool UseRightVectorForDirection;
    /// <summary>Called once, with the creature, when its time is up.</summary>
    [RunTime] public Action<IActor>? OnCreatureLifeEnded;

    /// <summary>Created by <see cref="CreatureTimerControlState"/>.</summary>
    public Timer WormActiveTimer { get; set; } = null!;
    public List<Vector3> MovementTargets { get; set; } = [];
    /// <summary>Bombs that it has placed and that have not begun yet.</summary>
    public List<IActor> PlacedUnExplodedBombs { get; } = [];

    public Vector3 Heading => UseRightVectorForDirection ? Head.Right : Head.Up;

    /// <summary>Turns the head. One drawn from the side flips when it faces left, so that it stays upright.</summary>
    public void Face(Vector2 direction)
    {
        if (direction == default) return;
        if (!UseRightVectorForDirection)
        {
            Head.Up = direction.XYZ();
            return;
        }
        Head.Right = direction.XYZ();
        Head.LocalScale = Head.LocalScale with { Y = MathF.CopySign(Head.LocalScale.Y, direction.X < 0 ? -1 : 1) };
    }

    /// <summary>
    /// Runs a state's routine until the creature's life ends, then calls <paramref name="finish"/>. Call the returned action on exit.
    /// </summary>
    internal Action RunWhileAlive(Component state, IEnumerator work, Action finish)
    {
        Routine? routine = null;
        OnCreatureLifeEnded += OnLifeEnded;
        state.StartCleanRoutine(work, ref routine);
        return Stop;

        void OnLifeEnded(IActor creature)
        {
            Stop();
            finish();
        }

        void Stop()
        {
            OnCreatureLifeEnded -= OnLifeEnded;
            state.StopRoutine(routine);
        }
    }
}

public class MNF_BlastrixCreature : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BlastrixCreature> _wormDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _wormDataset.InstallField(actor);
}
