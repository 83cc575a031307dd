namespace Engine;

/// <summary>A triangle mesh with texture coordinates and colours, created by code.</summary>
public sealed class Mesh : DataAsset
{
    Bounds? _bounds;

    public List<Vector3> Vertices { get; } = [];
    /// <summary>Three vertex indexes per triangle.</summary>
    public List<int> Triangles { get; } = [];
    /// <summary>One per vertex, or empty.</summary>
    public List<Vector2> TextureCoordinates { get; } = [];
    /// <summary>One per vertex, or empty.</summary>
    public List<Color> Colors { get; } = [];

    /// <summary>The box around all vertices. Call <see cref="MarkChanged"/> after changing them.</summary>
    public Bounds Bounds => _bounds ??= Measure();

    public void MarkChanged() => _bounds = null;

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

/// <summary>Draws a mesh, or a rectangle with its material's texture.</summary>
public sealed class MeshRenderer : Renderer
{
    [Authored] Mesh? _mesh;
    [Authored] Vector2 _size;

    Mesh? _rectangle;

    public Mesh? Mesh { get => _mesh ?? Rectangle; set => _mesh = value; }

    /// <summary>The size of the rectangle that is drawn without a mesh, centred on the object.</summary>
    public Vector2 Size
    {
        get => _size;
        set
        {
            _size = value;
            _rectangle = null;
        }
    }

    Mesh? Rectangle
    {
        get
        {
            if (_rectangle is not null || _size == default) return _rectangle;
            _rectangle = new Mesh();
            for (var i = 0; i < 4; i++)
            {
                var corner = new Vector2(i % 2, i / 2);
                _rectangle.Vertices.Add(((corner - new Vector2(0.5f)) * _size).XYZ());
                _rectangle.TextureCoordinates.Add(corner);
            }
            _rectangle.Triangles.AddRange([0, 2, 1, 1, 2, 3]);
            return _rectangle;
        }
    }

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld)
    {
        if (Mesh is not { } mesh) return new(toWorld.Translation, default);
        var (center, half) = (Vector3.Transform(mesh.Bounds.Center, toWorld), mesh.Bounds.Extents);
        return new(center, new(
            MathF.Abs(toWorld.M11 * half.X) + MathF.Abs(toWorld.M21 * half.Y) + MathF.Abs(toWorld.M31 * half.Z),
            MathF.Abs(toWorld.M12 * half.X) + MathF.Abs(toWorld.M22 * half.Y) + MathF.Abs(toWorld.M32 * half.Z),
            MathF.Abs(toWorld.M13 * half.X) + MathF.Abs(toWorld.M23 * half.Y) + MathF.Abs(toWorld.M33 * half.Z)));
    }

    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera)
    {
        if (Mesh is not { Triangles.Count: > 0 } mesh) return;
        var room = to.Add(mesh.Triangles.Count, Look, null, Properties);
        var style = Brush(Color.White);
        for (var i = 0; i < room.Length; i++)
        {
            var corner = mesh.Triangles[i];
            room[i] = style;
            room[i].Position = Vector3.Transform(mesh.Vertices[corner], toWorld);
            if (corner < mesh.TextureCoordinates.Count) room[i].Uv = mesh.TextureCoordinates[corner];
            if (corner < mesh.Colors.Count) room[i].Color = mesh.Colors[corner];
        }
    }
}
