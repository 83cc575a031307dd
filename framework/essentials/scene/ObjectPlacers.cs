namespace Norvane;

/// <summary>
/// Base class for filling an object with copies of blueprints in a regular pattern. In scenes and blueprints this is done when the content
/// is loaded.
/// </summary>
public abstract class ObjectPlacer : Component, IConfigured
{
    /// <summary>If true, each position gets a random blueprint of the list.</summary>
    public bool useMultipleBlueprints;
    public SceneObject? objectBlueprint;
    public SceneObject[] objectBlueprints = [];

    /// <summary>Calculates the positions and creates a copy for each. The copies are not placed yet.</summary>
    public abstract void InstantiateObjects();
    /// <summary>Moves each copy to its position.</summary>
    public abstract void SetPositions();

    // Destroy them at once, so that the index of a child is that of its position.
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

/// <summary>Places copies in a grid around the object: first to the right, then in depth, then upwards.</summary>
[Toolkit]
public class GridObjectPlacer : ObjectPlacer
{
    public int width = 1;
    public int depth = 1;
    public int height = 1;
    public float gridSize = 1;
    public float objectScale = 1;
    public bool randomizePosition;
    /// <summary>The maximum random offset on each axis, in both directions.</summary>
    public Vector3 randomizedPositionVector;
    public bool randomizeRotation;
    /// <summary>The maximum random rotation about each axis, in degrees.</summary>
    public Vector3 randomizedRotationVector;
    /// <summary>The last calculated positions, in the object's space.</summary>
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

/// <summary>Places copies on rings around the object, each rotated relative to the previous one.</summary>
[Toolkit]
public class SphereObjectPlacer : ObjectPlacer
{
    /// <summary>Positions that are closer together count as one.</summary>
    const float MinDistance = 0.1f;

    /// <summary>The number of rings, and of positions on each ring.</summary>
    public int SliceCount = 5;
    public float Radius = 5;
    /// <summary>The angle over which the positions of a ring are distributed.</summary>
    public float HorizontalDegree = 360;
    /// <summary>The angle over which the rings are distributed; 0 for a single ring.</summary>
    public float DepthDegree = 360;
    /// <summary>The start angle for both.</summary>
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
            found.RemoveAll(place => places.Exists(other => Vector3.Distance(place, other) < MinDistance));
            places.AddRange(found);
            if (ringStep == 0) break;
        }
        return places;
    }

    /// <summary>Returns the positions of one upright ring, which is rotated about the vertical axis.</summary>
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

    /// <summary>Rotates each child so that it points away from the centre.</summary>
    public void SetRotations()
    {
        foreach (var child in transform.Children) child.Up = transform.TransformDirection(child.LocalPosition);
    }
}
