/*
 * Turns the visible solids into triangles for one camera and paints surfaces before ink. Choose
 * keeps the solids in view and sorts them by outline and opacity, so that AddTriangles can make
 * each run of equal ones a single draw call for surfaces and, if it has an outline, another for
 * ink. Draw then uploads the vertices and replays both lists through DepthTarget, with each part's
 * outline number telling the ink which surfaces to leave out. Lists, vertex buffer and camera axes
 * are fields that the next Draw overwrites.
 */
namespace Engine;

/// <summary>Draws all solids that a camera sees: first their surfaces, and then the ink around them.</summary>
sealed class SolidPainter
{
    // The ink lies this far behind the surface, so that it covers what is below, but nothing that is attached to the surface.
    const float InkDepth = 0.004f, RoundInkDepth = 0.01f;

    /// <summary>
    /// The columns of Paint.Tones are 0 colour, 1 dark, 2 light and 3 ink. Ink vertices carry 30 in
    /// uv2.x while surfaces stay below 1 / 0.19, about 5.3, so 20 separates them. Dark is tested
    /// before light, which keeps the highlight off the far side of a ball, where uv2 is small
    /// again.
    /// </summary>
    static readonly Material _material = new(new("Solid", """
        #define RAW
        vec4 shade()
        {
            int tone = uv2.x > 20.0 ? 3 : uv.x > 0.0 ? 1 : dot(uv2, uv2) < 1.0 ? 2 : 0;
            return vec4(texelFetch(_MainTex, ivec2(tone, int(traits.w)), 0).rgb, 1.0);
        }
        """), "Solid");

    readonly record struct Item(int Outline, float Opacity, Solid Solid, Matrix4x4 ToWorld);
    /// <summary>The triangles of one outline and of the surfaces inside it.</summary>
    readonly record struct Part(int First, int Count, byte Outline, float Opacity);

    readonly List<Item> _items = [];
    readonly List<Part> _surfaces = [], _inks = [];
    readonly Dictionary<(Transform Root, string Name), int> _outlines = [];
    Vertex[] _vertices = new Vertex[1 << 14];
    int _count;

    /// <summary>The camera's axes, to which the light belongs.</summary>
    Vector3 _eye, _right, _up, _forward;

    public (int Calls, int Vertices) Draw(Camera camera)
    {
        Choose(camera);
        (_eye, _right, _up, _forward) = (camera.transform.Position, camera.transform.Right, camera.transform.Up, camera.transform.Forward);
        // Needs the sorted items and the camera axes from the steps above.
        AddTriangles();

        Gpu.Upload(_vertices.AsSpan(0, _count));
        var view = camera.View;
        var program = _material.Shader.ProgramFor(_material, null, lamps: 0, view);
        program.Begin(view);
        Gpu.SetBlend(Blend.Replace);
        // Tones is read after AddTriangles, because Paint.Row fills in rows there and may replace
        // the texture.
        program.Apply(_material, Paint.Tones, null);
        DepthTarget.BeginSolids();
        foreach (var part in _surfaces)
        {
            DepthTarget.Number(part.Outline);
            DepthTarget.Cover(part.Opacity);
            Gpu.Draw(part.First, part.Count);
        }
        foreach (var part in _inks)
        {
            DepthTarget.LeaveOut(part.Outline);
            DepthTarget.Cover(part.Opacity);
            Gpu.Draw(part.First, part.Count);
        }
        DepthTarget.EndSolids();
        return (_surfaces.Count + _inks.Count, _count);
    }

    void Choose(Camera camera)
    {
        _items.Clear();
        _outlines.Clear();
        var frustum = new Frustum(camera);
        foreach (var renderer in Renderer.Visible)
        {
            if (renderer is not Solid { Opacity: > 0 } solid || !camera.Layers.Contains(solid.sceneObject.Layer)) continue;
            var toWorld = solid.transform.DrawnToWorld;
            if (frustum.Touches(solid.BoundsIn(toWorld))) _items.Add(new(OutlineOf(solid), solid.Opacity, solid, toWorld));
        }
        _items.Sort(static (a, b) => (a.Outline, a.Opacity).CompareTo((b.Outline, b.Opacity)));
    }

    /// <summary>Returns 0 without an outline, and otherwise the same number for all solids that share one.</summary>
    int OutlineOf(Solid solid)
    {
        if (solid.Ink <= 0) return 0;
        // The numbers can be reused: if two outlines have the same one, only the ink between them is missing.
        if (solid.Outline == "") return _outlines.Count + _items.Count + 1;
        var key = (solid.transform.Root, solid.Outline);
        // The count is taken before this entry is added, and the caller adds the item right
        // afterwards, so the next new outline gets a higher number.
        if (!_outlines.TryGetValue(key, out var number)) _outlines.Add(key, number = _outlines.Count + _items.Count + 1);
        return number;
    }

    void AddTriangles()
    {
        _count = 0;
        _surfaces.Clear();
        _inks.Clear();
        for (var from = 0; from < _items.Count;)
        {
            var to = from + 1;
            var (outline, opacity) = (_items[from].Outline, _items[from].Opacity);
            while (to < _items.Count && _items[to].Outline == outline && _items[to].Opacity == opacity) to++;
            // 0 is kept for solids without ink. The others wrap within 1 to 255: outline 254 gives
            // 255, and outline 255 gives 1.
            var mark = (byte)(outline == 0 ? 0 : 1 + outline % 255);
            var first = _count;
            for (var i = from; i < to; i++) AddSurface(_items[i]);
            _surfaces.Add(new(first, _count - first, mark, opacity));
            if (outline > 0)
            {
                first = _count;
                for (var i = from; i < to; i++) AddInk(_items[i]);
                _inks.Add(new(first, _count - first, mark, opacity));
            }
            from = to;
        }
    }

    void AddSurface(in Item item)
    {
        var (solid, toWorld) = (item.Solid, item.ToWorld);
        var shape = solid.Shape;
        // On a long shape, the highlight is a line along it. On a ball it is a spot.
        var axis = solid.Kind is SolidKind.Cylinder or SolidKind.Cone
            ? Vector3.Normalize(Vector3.TransformNormal(solid.Top, toWorld)) : default;
        var shine = Vector3.Normalize(_up * 0.45f - _right * 0.6f - _forward * 0.7f);
        // Without its part along the axis, the direction is square to a long shape, so the
        // highlight doesn't depend on the shape's tilt towards the light. A zero axis changes
        // nothing.
        shine = Vector3.Normalize(shine - axis * Vector3.Dot(shine, axis));
        // Dividing by a width makes the shader's limit of 1 mean that width: a line reaches 0.19
        // to either side, a spot 0.3 one way and 0.16 the other.
        var across = Vector3.Normalize(Vector3.Cross(shine, axis == default ? _up - _right : axis)) / (axis == default ? 0.3f : 0.19f);
        var along = axis == default ? Vector3.Normalize(Vector3.Cross(shine, across)) / 0.16f : default;
        // Points away from the light, so a positive product with a normal means dark.
        var shade = _right * 0.66f - _up * 0.55f + _forward * 0.36f;

        Span<Vertex> corners = stackalloc Vertex[shape.Corners.Length];
        var paint = solid.Paint.Row;
        for (var i = 0; i < corners.Length; i++)
        {
            ref readonly var corner = ref shape.Corners[i];
            var normal = Vector3.Normalize(Vector3.TransformNormal(corner.Normal, toWorld));
            corners[i] = new() { Position = Vector3.Transform(corner.Place + solid.Center, toWorld), Mark = paint };
            // Round corners pass on products that blend across the triangle, so the tones' borders
            // can cross it. Flat faces get constants: a top face has uv2 of 0 and is light, a wall
            // has 2, whose square 4 fails the test for light.
            if (corner.IsRound) (corners[i].Uv, corners[i].Uv2) =
                (new(Vector3.Dot(normal, shade), 0), new(Vector3.Dot(normal, across), Vector3.Dot(normal, along)));
            else (corners[i].Uv, corners[i].Uv2) = (new(IsDark(solid, normal, shade) ? 1 : -1, 0), new(normal.Y > 0.7f ? 0 : 2, 0));
        }
        var room = Add(shape.Triangles.Length);
        for (var i = 0; i < room.Length; i++) room[i] = corners[shape.Triangles[i]];
    }

    /// <summary>
    /// With the fixed light, a wall facing +X gives 0.9 and is dark, while one facing +Z gives 0.3
    /// and is not.
    /// </summary>
    static bool IsDark(Solid solid, Vector3 normal, Vector3 shade) => solid.IsLitFromView
        ? Vector3.Dot(normal, shade) > 0.2f
        : normal.Y < -0.5f || normal.X * 0.9f + normal.Z * 0.3f - normal.Y * 0.3f > 0.5f;

    void AddInk(in Item item)
    {
        var (solid, toWorld) = (item.Solid, item.ToWorld);
        var shape = solid.Shape;
        Span<Vector3> corners = stackalloc Vector3[shape.Corners.Length];
        for (var i = 0; i < corners.Length; i++)
        {
            ref readonly var corner = ref shape.Corners[i];
            var place = Vector3.Transform(corner.Outline + solid.Center, toWorld);
            var ray = Vector3.Normalize(place - _eye);
            var depth = RoundInkDepth;
            // A flat face was moved out by the ink's width, so it must go back by that and
            // InkDepth, measured along its normal. Dividing by the cosine does this for slanted
            // rays: with ink 0.015 and no scaling, 0.019 head-on becomes 0.038 at 60 degrees. The
            // minimum of 0.1 keeps faces seen edge-on from moving endlessly far.
            if (!corner.IsRound)
                depth = (solid.Ink + InkDepth) / Math.Max(0.1f,
                    MathF.Abs(Vector3.Dot(ray, Vector3.Normalize(Vector3.TransformNormal(corner.Normal, toWorld)))));
            corners[i] = place + ray * depth;
        }
        var room = Add(shape.Triangles.Length);
        var paint = solid.Paint.Row;
        for (var i = 0; i < room.Length; i++) room[i] = new() { Position = corners[shape.Triangles[i]], Mark = paint, Uv2 = new(30, 0) };
    }

    /// <summary>
    /// Returns room that still holds old vertices, so the caller must fill all of it, and do so
    /// before the next call, which may move the buffer.
    /// </summary>
    Span<Vertex> Add(int more)
    {
        if (_count + more > _vertices.Length) Array.Resize(ref _vertices, (int)BitOperations.RoundUpToPowerOf2((uint)(_count + more)));
        _count += more;
        return _vertices.AsSpan(_count - more, more);
    }
}
