namespace Blastrix;

/// <summary>Pulls a worm's body behind its head, each point at a fixed distance from the previous one.</summary>
public class WormBodyControlState : CreatureState
{
    [Authored, Resolved] DSGetter<WormDataset> _wormDataset = new();

    protected override IEnumerator Live()
    {
        var points = _wormDataset.Required.WormPoints;
        Head.LocalPosition = new(0, 0, -0.1f);
        var start = Head.Position;
        foreach (var point in points) point.Position = start;
        while (Head.Position.XY() == start.XY()) yield return Wait.Frame;

        // Lay the body out in a line. If the points only followed each other from one spot, it would be folded.
        var gap = Head.Position.DirectionTo(start.WithZ(Head.Position.Z)) * _wormDataset.Required.WormPointsDistance;
        foreach (var (i, point) in points.Index()) point.Position = Head.Position + gap * (i + 1);
        while (true)
        {
            for (var i = 0; i < points.Length; i++) SetPosition(i == 0 ? Head : points[i - 1], points[i], force: false);
            yield return Wait.Frame;
        }
    }

    /// <param name="force">If true, also moves a follower that is at the same position as its leader.</param>
    public void SetPosition(Transform followed, Transform follower, bool force)
    {
        // Ignore the z axis: a path that changes depth must not tilt the flat parts.
        var (offset, spacing) = ((followed.Position - follower.Position).WithZ(0), _wormDataset.Required.WormPointsDistance);
        if (!force && offset.Length() <= float.Epsilon) return;
        var direction = Vector3.Zero.DirectionTo(offset);
        follower.Position = followed.Position - direction * spacing;
        if (Creature.UseRightVectorForDirection) follower.Right = -direction;
        else follower.Up = direction;
    }
}

/// <summary>The parts of a worm's body.</summary>
public class WormDataset : DataSet
{
    public Transform WormPointsParent;
    /// <summary>From the head backwards; the children of <see cref="WormPointsParent"/> if left empty.</summary>
    public Transform[] WormPoints = [];
    public float WormPointsDistance = 0.1f;

    /// <summary>Returns the point at a share of the body's length.</summary>
    public Transform PointAt(float share) => WormPoints[Math.Clamp((int)(share * WormPoints.Length), 0, WormPoints.Length - 1)];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (WormPoints.Length == 0) WormPoints = [.. WormPointsParent.Children];
    }
}

public class WormManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<WormDataset> _wormDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _wormDataset.InstallField(actor);
}
