namespace Norvane;

/// <summary>
/// Fills an object with copies of blueprints in a regular pattern. One that is written in a scene or a blueprint has done so
/// when the content is loaded.
/// </summary>
public abstract class ObjectPlacer : Component, IConfigured
{
    /// <summary>Whether each place draws one of the list.</summary>
    public bool useMultipleBlueprints;
    public SceneObject? objectBlueprint;
    public SceneObject[] objectBlueprints = [];

    /// <summary>Finds the places anew and makes a copy for each, which still has to be brought there.</summary>
    public abstract void InstantiateObjects();
    /// <summary>Brings each copy to its place.</summary>
    public abstract void SetPositions();

    // At once, so that the number of a child is that of its place.
    public void Clear()
    {
        foreach (var child in transform.Children.ToArray()) Objects.DestroyNow(child.sceneObject);
    }

    protected void MakeCopies(int count)
    {
        Clear();
        for (var i = 0; i < count; i++)
            Objects.Clone(useMultipleBlueprints ? objectBlueprints[Chance.Range(0, objectBlueprints.Length)] : objectBlueprint!, transform);
    }

    void IConfigured.WhenConfigured()
    {
        if (!objectBlueprint.IsAlive() && objectBlueprints.Length == 0) return;
        InstantiateObjects();
        SetPositions();
        WhenPlaced();
    }

    protected virtual void WhenPlaced() { }
}

/// <summary>Lays copies on a grid about the object: row by row to the right, then into the depth, then upwards.</summary>
public class GridObjectPlacer : ObjectPlacer
{
    public int width = 1;
    public int depth = 1;
    public int height = 1;
    public float gridSize = 1;
    public float objectScale = 1;
    public bool randomizePosition;
    /// <summary>How far a copy may lie off its place, in this direction or against it.</summary>
    public Vector3 randomizedPositionVector;
    public bool randomizeRotation;
    /// <summary>As far as a copy may be turned about each axis, in degrees.</summary>
    public Vector3 randomizedRotationVector;
    /// <summary>As last found, in the object's space.</summary>
    public Vector3[] positions = [];

    public Vector3[] ConstructLocalPositions(bool randomize)
    {
        var places = new Vector3[width * depth * height];
        var corner = new Vector3(width - 1, height - 1, depth - 1) / 2;
        for (var i = 0; i < places.Length; i++)
        {
            var cell = new Vector3(i % width, i / (width * depth), i / width % depth);
            places[i] = (cell - corner) * gridSize;
            if (randomize) places[i] += randomizedPositionVector * Chance.Range(-1f, 1);
        }
        return places;
    }

    public void RefreshPositions() => positions = ConstructLocalPositions(randomizePosition);

    public override void InstantiateObjects()
    {
        RefreshPositions();
        MakeCopies(positions.Length);
    }

    public override void SetPositions()
    {
        for (var i = 0; i < positions.Length; i++)
        {
            var child = transform.GetChild(i);
            child.Position = transform.TransformPoint(positions[i]);
            child.LocalScale = new(objectScale);
        }
    }

    public void RefreshAndSetRotations()
    {
        if (!randomizeRotation) return;
        for (var i = 0; i < positions.Length; i++)
            transform.GetChild(i).LocalEulerAngles = randomizedRotationVector * Chance.Range(-1f, 1);
    }

    protected override void WhenPlaced() => RefreshAndSetRotations();
}

/// <summary>Lays copies on rings about the object, each ring turned a little further than the one before.</summary>
public class SphereObjectPlacer : ObjectPlacer
{
    /// <summary>Nearer than this, two places are one.</summary>
    const float LeastDistance = 0.1f;

    /// <summary>The number of rings, and of places on each.</summary>
    public int SliceCount = 5;
    public float Radius = 5;
    /// <summary>The angle over which the places of a ring are spread.</summary>
    public float HorizontalDegree = 360;
    /// <summary>The angle over which the rings are spread; 0 leaves one.</summary>
    public float DepthDegree = 360;
    /// <summary>The angle at which both begin.</summary>
    public float Offset;
    public Vector3 Scale = Vector3.One;
    /// <inheritdoc cref="GridObjectPlacer.positions"/>
    public List<Vector3> positions = [];

    public List<Vector3> ConstructLocalPositions()
    {
        if (SliceCount <= 1)
        {
            SliceCount = 2;
            Log.Info("Slice count must be bigger than 1", this);
        }
        var (step, ringStep) = (HorizontalDegree / SliceCount, DepthDegree / SliceCount);
        var places = new List<Vector3>();
        for (var ring = 0; ring < SliceCount; ring++)
        {
            var found = PlaceSpherical(step, SliceCount, Offset + ring * ringStep, Radius, Offset);
            found.RemoveAll(place => places.Exists(other => Vector3.Distance(place, other) < LeastDistance));
            places.AddRange(found);
            if (ringStep == 0) break;
        }
        return places;
    }

    /// <summary>The places of one ring, which stands upright and is turned about its upright axis.</summary>
    public static List<Vector3> PlaceSpherical(float increment, int sliceCount, float rotation, float radius, float offset)
    {
        var places = new List<Vector3>();
        if (increment == 0) return places;
        var turn = Rotations.FromEuler(new(0, rotation, 0));
        var seen = new HashSet<float>();
        for (var i = 0; i < sliceCount; i++)
        {
            var angle = i * increment + offset;
            if (angle >= 360) angle -= 360;
            if (!seen.Add(angle)) continue;
            var (sine, cosine) = MathF.SinCos(angle * HMath.DegreesToRadians);
            places.Add(Vector3.Transform(new(cosine, sine, 0), turn) * radius);
        }
        return places;
    }

    public override void InstantiateObjects()
    {
        positions = ConstructLocalPositions();
        MakeCopies(positions.Count);
        foreach (var child in transform.Children) child.LocalScale = Scale;
    }

    public override void SetPositions()
    {
        for (var i = 0; i < positions.Count; i++) transform.GetChild(i).Position = transform.TransformPoint(positions[i]);
    }

    /// <summary>Lets each child point away from the middle.</summary>
    public void SetRotations()
    {
        foreach (var child in transform.Children) child.Up = transform.TransformDirection(child.LocalPosition);
    }
}
