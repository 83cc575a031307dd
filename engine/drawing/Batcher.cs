using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>A vertex in the format of the graphics card. Three make a triangle.</summary>
public struct Vertex
{
    public Vector3 Position;
    public Vector2 Uv;
    public Color32 Color;
    /// <summary>1 if daylight and lamps tint the vertex, otherwise 0.</summary>
    public byte Lit;
    /// <summary>The layer of the object, by which lamps select what they light.</summary>
    public byte Layer;
    /// <summary>From 0 for normal alpha blending to 255 for additive glow.</summary>
    public byte Glow;
    /// <summary>Free for shaders of special renderers.</summary>
    public byte Mark;
    /// <summary>A second texture coordinate, which shaders read as <c>uv2</c>. Only canvas graphics set it.</summary>
    public Vector2 Uv2;
}

/// <summary>
/// Collects the triangles of a frame in drawing order and uploads them together. Triangles with the same material, texture and values share
/// a draw call.
/// </summary>
public sealed class Batcher
{
    struct Batch
    {
        public int First, Count;
        public Material Material;
        public Texture? Texture;
        public PropertySet? Values;
        public Rect? Clip;
    }

    Vertex[] _vertices = new Vertex[4096];
    Batch[] _batches = new Batch[64];
    int _vertexCount, _batchCount;
    readonly List<PropertySet> _spareSets = [];
    int _usedSets;

    /// <summary>The number of draw calls collected so far.</summary>
    public int DrawCalls => _batchCount;
    public int VertexCount => _vertexCount;
    internal ReadOnlySpan<Vertex> Vertices => _vertices.AsSpan(0, _vertexCount);

    /// <summary>
    /// Clips the following triangles to a rectangle: in screen units for the world, in pixels for a render texture. Null means no clipping.
    /// </summary>
    public Rect? Clip { get; set; }

    /// <summary>
    /// Returns the memory for this many vertices, which must be filled immediately. Without a texture, the material's texture is used.
    /// </summary>
    /// <param name="isMeasured">Whether the texture knows at what size it is visible. Otherwise it is uploaded at full size.</param>
    public Span<Vertex> Add(int count, Material material, Texture? texture = null, PropertySet? values = null, bool isMeasured = false)
    {
        if (!isMeasured) texture?.ShowAt(float.PositiveInfinity);
        if (values is { IsEmpty: true }) values = null;
        if (_batchCount == 0 || !Continues(ref _batches[_batchCount - 1], material, texture, values)) Begin(material, texture, values);

        if (_vertexCount + count > _vertices.Length)
            Array.Resize(ref _vertices, (int)BitOperations.RoundUpToPowerOf2((uint)(_vertexCount + count)));
        var room = _vertices.AsSpan(_vertexCount, count);
        _vertexCount += count;
        _batches[_batchCount - 1].Count += count;
        return room;
    }

    bool Continues(ref Batch last, Material material, Texture? texture, PropertySet? values) =>
        last.Material == material && last.Texture == texture && last.Clip == Clip
        && (last.Values == values || last.Values is not null && values is not null && last.Values.Matches(values));

    void Begin(Material material, Texture? texture, PropertySet? values)
    {
        if (_batchCount == _batches.Length) Array.Resize(ref _batches, _batchCount * 2);
        _batches[_batchCount++] =
            new() { First = _vertexCount, Material = material, Texture = texture, Values = Keep(values), Clip = Clip };
    }

    // Copy the values, because the caller may change the set before the frame is drawn.
    PropertySet? Keep(PropertySet? values)
    {
        if (values is null) return null;
        if (_usedSets == _spareSets.Count) _spareSets.Add(new());
        var kept = _spareSets[_usedSets++];
        kept.CopyFrom(values);
        return kept;
    }

    /// <summary>Adds a rectangle by its corners: lower left, upper left, lower right, upper right.</summary>
    public void AddQuad(Material material, Texture? texture, PropertySet? values, in Quad quad, bool isMeasured = false)
    {
        var to = Add(6, material, texture, values, isMeasured);
        Write(ref to[0], quad.A, new(quad.Uv.X, quad.Uv.Y), quad);
        Write(ref to[1], quad.B, new(quad.Uv.X, quad.Uv.Y + quad.Uv.Height), quad);
        Write(ref to[2], quad.C, new(quad.Uv.X + quad.Uv.Width, quad.Uv.Y), quad);
        to[3] = to[2];
        to[4] = to[1];
        Write(ref to[5], quad.D, new(quad.Uv.X + quad.Uv.Width, quad.Uv.Y + quad.Uv.Height), quad);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static void Write(ref Vertex to, Vector3 place, Vector2 uv, in Quad quad)
    {
        to = quad.Style;
        to.Position = place;
        to.Uv = uv;
    }

    /// <summary>
    /// Draws everything that was collected to the current target and clears the list. Optionally uses the same material for everything.
    /// </summary>
    internal void Draw(in View view, Material? inMaterial = null)
    {
        if (_vertexCount > 0 && Gpu.IsOpen)
        {
            Gpu.Upload(_vertices.AsSpan(0, _vertexCount));
            ShaderProgram? current = null;
            Blend? blend = null;
            Rect? clip = null;
            for (var i = 0; i < _batchCount; i++)
            {
                ref var batch = ref _batches[i];
                var material = inMaterial ?? batch.Material;
                var program = material.Shader.ProgramFor(material, batch.Values, LampsFor(batch), view);
                if (program != current) (current = program).Begin(view);
                if (material.Blend != blend) Gpu.SetBlend((blend = material.Blend).Value);
                if (batch.Clip != clip) Gpu.SetClip((clip = batch.Clip) is { } area ? view.ToPixels(area) : null);
                program.Apply(material, batch.Texture, batch.Values);
                Gpu.Draw(batch.First, batch.Count);
            }
            if (clip is not null) Gpu.SetClip(null);
        }
        Clear();
    }

    /// <summary>Returns how many lamps the lit triangles need; 0 if there are none.</summary>
    int LampsFor(in Batch batch)
    {
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (ref var vertex in _vertices.AsSpan(batch.First, batch.Count))
            if (vertex.Lit != 0) (min, max) = (Vector3.Min(min, vertex.Position), Vector3.Max(max, vertex.Position));
        return min.X > max.X ? 0 : Lighting.LampsFor(Bounds.FromMinMax(min, max));
    }

    /// <summary>Removes everything that was collected.</summary>
    public void Clear()
    {
        Array.Clear(_batches, 0, _batchCount);
        _vertexCount = _batchCount = _usedSets = 0;
        Clip = null;
    }
}

/// <summary>A rectangle in space with its part of the texture. Position and UV of the style are ignored.</summary>
public struct Quad
{
    public Vector3 A, B, C, D;
    public Rect Uv;
    public Vertex Style;
}

/// <summary>The view matrix of a frame, and how clip rectangles are converted to pixels.</summary>
readonly record struct View(Matrix4x4 ToClip, Vector2 Corner = default, float PixelsPerUnit = 1)
{
    public Rect ToPixels(Rect clip) => new(Corner + clip.Min * PixelsPerUnit, clip.Size * PixelsPerUnit);
}
