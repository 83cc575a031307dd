namespace Engine;

/// <summary>Triangles with texture coordinates and colours, made by code.</summary>
public sealed class Mesh : DataAsset
{
    Bounds? bounds;

    public List<Vector3> Vertices { get; } = [];
    /// <summary>Three vertex numbers for each triangle.</summary>
    public List<int> Triangles { get; } = [];
    /// <summary>One for each vertex, or none.</summary>
    public List<Vector2> TextureCoordinates { get; } = [];
    /// <summary>One for each vertex, or none.</summary>
    public List<Color> Colors { get; } = [];

    /// <summary>The box around all vertices; after changing them, call <see cref="MarkChanged"/>.</summary>
    public Bounds Bounds => bounds ??= Measure();

    public void MarkChanged() => bounds = null;

    public void Clear()
    {
        Vertices.Clear();
        Triangles.Clear();
        TextureCoordinates.Clear();
        Colors.Clear();
        MarkChanged();
    }

    Bounds Measure()
    {
        if (Vertices.Count == 0) return default;
        var all = new Bounds(Vertices[0], default);
        foreach (var vertex in Vertices) all = all.Encapsulate(vertex);
        return all;
    }
}

/// <summary>Shows a mesh.</summary>
public sealed class MeshRenderer : Renderer
{
    [Authored] Mesh? _mesh;

    public Mesh? Mesh { get => _mesh; set => _mesh = value; }

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld)
    {
        if (_mesh is null) return new(toWorld.Translation, default);
        var (center, half) = (Vector3.Transform(_mesh.Bounds.Center, toWorld), _mesh.Bounds.Extents);
        return new(center, new(
            MathF.Abs(toWorld.M11 * half.X) + MathF.Abs(toWorld.M21 * half.Y) + MathF.Abs(toWorld.M31 * half.Z),
            MathF.Abs(toWorld.M12 * half.X) + MathF.Abs(toWorld.M22 * half.Y) + MathF.Abs(toWorld.M32 * half.Z),
            MathF.Abs(toWorld.M13 * half.X) + MathF.Abs(toWorld.M23 * half.Y) + MathF.Abs(toWorld.M33 * half.Z)));
    }

    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera)
    {
        if (_mesh is null || _mesh.Triangles.Count == 0) return;
        var room = to.Add(_mesh.Triangles.Count, Look, null, Properties);
        var style = Brush(Color.White);
        for (var i = 0; i < room.Length; i++)
        {
            var corner = _mesh.Triangles[i];
            room[i] = style;
            room[i].Position = Vector3.Transform(_mesh.Vertices[corner], toWorld);
            if (corner < _mesh.TextureCoordinates.Count) room[i].Uv = _mesh.TextureCoordinates[corner];
            if (corner < _mesh.Colors.Count) room[i].Color = _mesh.Colors[corner];
        }
    }
}
