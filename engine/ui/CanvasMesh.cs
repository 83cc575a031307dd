namespace Engine;

/// <summary>A vertex of a graphic, in its rectangle's space.</summary>
public record struct CanvasVertex(Vector2 Position, Vector2 Uv, Color32 Color)
{
    public Vector2 Position = Position, Uv = Uv;
    public Color32 Color = Color;
    /// <summary>A second texture coordinate, which shaders read as <c>uv2</c>.</summary>
    public Vector2 Uv2;
}

/// <summary>The mesh of a <see cref="Graphic"/>: vertices, and three vertex indexes per triangle.</summary>
public sealed class CanvasMesh
{
    CanvasVertex[] _vertices = new CanvasVertex[256];
    int[] _triangles = new int[384];

    public int VertexCount { get; private set; }
    public int IndexCount { get; private set; }
    public Span<CanvasVertex> Vertices => _vertices.AsSpan(0, VertexCount);
    public ReadOnlySpan<int> Triangles => _triangles.AsSpan(0, IndexCount);

    public void Clear() => VertexCount = IndexCount = 0;

    /// <summary>Adds a vertex and returns its index.</summary>
    public int AddVertex(Vector2 position, Vector2 uv, Color32 color)
    {
        if (VertexCount == _vertices.Length) Array.Resize(ref _vertices, VertexCount * 2);
        _vertices[VertexCount] = new(position, uv, color);
        return VertexCount++;
    }

    public void AddTriangle(int a, int b, int c)
    {
        if (IndexCount + 3 > _triangles.Length) Array.Resize(ref _triangles, _triangles.Length * 2);
        _triangles[IndexCount++] = a;
        _triangles[IndexCount++] = b;
        _triangles[IndexCount++] = c;
    }

    /// <summary>Adds an axis-aligned rectangle with its part of the texture.</summary>
    public void AddQuad(Rect place, Rect uv, Color32 color)
    {
        var first = AddVertex(place.Min, uv.Min, color);
        AddVertex(new(place.X, place.Y + place.Height), new(uv.X, uv.Y + uv.Height), color);
        AddVertex(place.Max, uv.Max, color);
        AddVertex(new(place.X + place.Width, place.Y), new(uv.X + uv.Width, uv.Y), color);
        AddTriangle(first, first + 1, first + 2);
        AddTriangle(first + 2, first + 3, first);
    }

    /// <summary>Adds the part of a rectangle that is inside the window. The texture is cropped, not scaled.</summary>
    public void AddQuad(Rect place, Rect uv, Color32 color, Rect window)
    {
        var (min, max) = (Vector2.Max(place.Min, window.Min), Vector2.Min(place.Max, window.Max));
        if (min.X >= max.X || min.Y >= max.Y) return;
        var perUnit = uv.Size / place.Size;
        AddQuad(new(min, max - min), new(uv.Min + (min - place.Min) * perUnit, (max - min) * perUnit), color);
    }

    /// <summary>Adds a strip along each edge of the area that fades out. The mesh may only contain axis-aligned rectangles.</summary>
    public void SoftenEdges(Rect area, float width)
    {
        var count = VertexCount;
        for (var side = 0; side < 4; side++)
        {
            var (axis, isUpper) = (side % 2, side is 1 or 2); // left, top, right, bottom
            var edge = isUpper ? area.Max[axis] : area.Min[axis];
            var outwards = (isUpper ? width : -width) * (axis == 0 ? Vector2.UnitX : Vector2.UnitY);
            for (var first = 0; first < count; first += 4)
            {
                var (from, to) = (first + side, first + (side + 1) % 4);
                if (MathF.Abs(_vertices[from].Position[axis] - edge) > width / 4) continue;
                var outer = AddFaded(from, outwards);
                AddTriangle(from, outer, AddFaded(to, outwards));
                AddTriangle(outer + 1, to, from);
            }
        }
    }

    int AddFaded(int vertex, Vector2 outwards)
    {
        var (position, uv, color) = _vertices[vertex];
        return AddVertex(position + outwards, uv, color with { A = 0 });
    }
}
