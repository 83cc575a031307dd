namespace Engine;

// The particles themselves: an array that is updated, compacted and drawn without any allocations.
public sealed partial class ParticleSystem
{
    static readonly int _custom = PropertyId.Of("_Custom");
    static readonly Rect UnitSquare = new(-0.5f, -0.5f, 1, 1);

    struct Particle
    {
        public Vector3 Position, Velocity;
        public float Age, Life, Size, Angle, Spin;
        public Color32 Color;
        public int Picture;
    }

    Particle[] _particles = [];
    int _count;
    PropertySet? _customValues;

    /// <summary>The graphic that draws this system in a canvas; null if it is drawn in the world.</summary>
    internal CanvasParticles? ShownBy { get; set; }

    float CanvasScale => ShownBy?.Scale ?? 1;

    /// <summary>Emits this many particles now, whether or not the system is playing.</summary>
    public void Emit(int number)
    {
        _isPlaying = _awaitsEnd = true;
        Throw(number);
    }

    /// <summary>Emits a particle at a position in the world, optionally with its own colour.</summary>
    public void EmitAt(Vector3 position, Color? color = null)
    {
        Emit(1);
        if (_count == 0) return;
        ref var particle = ref _particles[_count - 1];
        particle.Position = _staysInWorld ? position : transform.InverseTransformPoint(position);
        if (color is { } own) particle.Color = own;
    }

    /// <summary>Emits particles here or, if there is a trail, evenly along the way that led here.</summary>
    void Throw(int number, Vector3 trail = default, Vector3 bend = default)
    {
        number = Math.Min(number, _most - _count);
        if (number <= 0) return;
        var all = number;
        if (_count + number > _particles.Length)
            Array.Resize(ref _particles, Math.Min(_most, (int)BitOperations.RoundUpToPowerOf2((uint)(_count + number))));

        var toWorld = Matrix4x4.CreateScale(CanvasScale) * transform.LocalToWorld;
        var scale = CanvasScale * Math.Max(MathF.Abs(transform.WorldScale.X), MathF.Abs(transform.WorldScale.Y));
        for (; number > 0; number--)
        {
            var (place, way) = Start();
            ref var particle = ref _particles[_count++];
            particle = new()
            {
                Position = place.XYZ(),
                Velocity = way.XYZ() * _speed.At(Dice()),
                Life = Math.Max(0.001f, _lifetime.At(Dice())),
                Size = _size.At(Dice()),
                Angle = _angle.At(Dice()) * (MathF.PI / 180),
                Spin = _spin.At(Dice()) * (MathF.PI / 180),
                Color = _color.At(Dice()),
                Picture = _sprites.Count > 1 ? (int)(Dice() * 0.9999f * _sprites.Count) : 0,
            };
            if (!_staysInWorld) continue;
            particle.Position = Vector3.Transform(particle.Position, toWorld);
            if (trail != default)
            {
                var back = (number - 0.5f) / all;
                particle.Position -= trail * back + bend * (back * (1 - back));
            }
            particle.Velocity = Vector3.TransformNormal(particle.Velocity, toWorld);
            particle.Size *= scale;
        }
    }

    /// <summary>Returns a random position in the shape and the direction in which the particle moves.</summary>
    (Vector2 Place, Vector2 Way) Start()
    {
        var turn = (_shape.Angle + (Dice() - 0.5f) * _shape.Spread) * (MathF.PI / 180);
        var way = new Vector2(MathF.Cos(turn), MathF.Sin(turn));
        return _shape.Kind switch
        {
            ParticleShapeKind.Circle => (way * (_shape.Radius * MathF.Sqrt(1 - _shape.Fill * Dice())), way),
            ParticleShapeKind.Line => (new((Dice() * 2 - 1) * _shape.Radius, 0), way),
            ParticleShapeKind.Box => ((new Vector2(Dice(), Dice()) - new Vector2(0.5f)) * _shape.Size, way),
            _ => (Vector2.Zero, way),
        };
    }

    /// <summary>Moves all particles and removes the dead ones, without changing the order of the others.</summary>
    void Move(float seconds)
    {
        var pull = _gravity.XYZ() * (_staysInWorld ? seconds * CanvasScale : seconds);
        var slowing = MathF.Exp(-_drag * seconds);
        var alive = 0;
        for (var i = 0; i < _count; i++)
        {
            var particle = _particles[i];
            particle.Age += seconds;
            if (particle.Age >= particle.Life) continue;
            particle.Velocity = (particle.Velocity + pull) * slowing;
            particle.Position += particle.Velocity * seconds;
            particle.Angle += particle.Spin * seconds;
            _particles[alive++] = particle;
        }
        _count = alive;
    }

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld)
    {
        if (_count == 0) return new(toWorld.Translation, default);
        var (min, max, reach) = (_particles[0].Position, _particles[0].Position, 0f);
        for (var i = 0; i < _count; i++)
        {
            ref var particle = ref _particles[i];
            min = Vector3.Min(min, particle.Position);
            max = Vector3.Max(max, particle.Position);
            reach = Math.Max(reach, particle.Size + particle.Velocity.Length() * Math.Max(_stretch, _tail * particle.Life));
        }
        var box = Bounds.FromMinMax(min, max);
        box.Extents += new Vector3(reach * LargestPicture);
        if (_staysInWorld) return box;
        var area = BoundsOf(new Rect(box.Min.XY(), box.Size.XY()), toWorld);
        return area;
    }

    float LargestPicture
    {
        get
        {
            var largest = 1f;
            foreach (var sprite in _sprites) largest = Math.Max(largest, sprite.Area.Size.Length());
            return largest;
        }
    }

    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera)
    {
        if (_count == 0 || ShownBy is not null) return;
        var values = Properties;
        if (Custom != 0)
        {
            (_customValues ??= new()).CopyFrom(values);
            _customValues.SetFloat(_custom, Custom);
            values = _customValues;
        }

        var style = Brush(Engine.Color.White);
        // Draw them sprite by sprite, so that each sprite needs only one draw call.
        var pictures = Math.Max(1, _sprites.Count);
        for (var picture = 0; picture < pictures; picture++)
        {
            var sprite = picture < _sprites.Count ? _sprites[picture] : null;
            for (var i = 0; i < _count; i++)
                if (_particles[i].Picture == picture || pictures == 1) Draw(to, toWorld, camera, _particles[i], sprite, values, style);
        }
    }

    void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera, in Particle particle, Sprite? sprite, PropertySet? values, Vertex style)
    {
        if (!TryShape(particle, sprite, sprite?.Area ?? UnitSquare, style, out var quad)) return;
        // They are flat, so they would disappear from the side.
        if (camera.HasDepth)
            Place(ref quad, Matrix4x4.CreateTranslation(-particle.Position) * Matrix4x4.CreateFromQuaternion(camera.transform.Rotation)
                * Matrix4x4.CreateTranslation(particle.Position));
        if (!_staysInWorld) Place(ref quad, toWorld);
        to.AddQuad(Look, sprite?.Texture, values, quad);
    }

    /// <summary>Adds the particles to a canvas mesh. There, a particle's size is the length of its sprite's longer side.</summary>
    internal void Paint(CanvasMesh mesh, float scale, Color tint)
    {
        var toRect = Matrix4x4.CreateScale(scale);
        if (_count == 0 || _staysInWorld && !Matrix4x4.Invert(transform.LocalToWorld, out toRect)) return;
        var sprite = _sprites is [var only, ..] ? only : null;
        var area = sprite?.Area ?? UnitSquare;
        var side = Math.Max(area.Width, area.Height);
        area = new(area.Min / side, area.Size / side);
        for (var i = 0; i < _count; i++)
        {
            if (!TryShape(_particles[i], sprite, area, default, out var quad)) continue;
            Place(ref quad, toRect);
            var (uv, color) = (quad.Uv, (Color)quad.Style.Color * tint);
            var first = mesh.AddVertex(quad.A.XY(), uv.Min, color);
            mesh.AddVertex(quad.B.XY(), new(uv.X, uv.Max.Y), color);
            mesh.AddVertex(quad.D.XY(), uv.Max, color);
            mesh.AddVertex(quad.C.XY(), new(uv.Max.X, uv.Y), color);
            mesh.AddTriangle(first, first + 1, first + 2);
            mesh.AddTriangle(first + 2, first + 3, first);
        }
    }

    /// <summary>Creates a particle's quad in the system's simulation space. Returns false if it is invisible.</summary>
    bool TryShape(in Particle particle, Sprite? sprite, Rect area, Vertex style, out Quad quad)
    {
        quad = default;
        var share = particle.Age / particle.Life;
        var size = particle.Size * (_sizeOverLife is { Length: > 0 } sizes ? sizes.Evaluate(share) : 1);
        if (size <= 0) return false;
        Color color = particle.Color;
        if (_colorOverLife is not null) color *= _colorOverLife.Evaluate(share);
        if (color.A <= 0) return false;
        style.Color = color;

        var angle = particle.Angle;
        var longer = 0f;
        if (_facesItsWay || _stretch > 0 || _tail > 0)
        {
            angle += MathF.Atan2(particle.Velocity.Y, particle.Velocity.X);
            longer = particle.Velocity.Length() * (_stretch + _tail * Math.Min(particle.Life, particle.Age));
        }

        var (sine, cosine) = MathF.SinCos(angle);
        var right = new Vector3(cosine, sine, 0);
        var up = new Vector3(-sine, cosine, 0);
        // A stretched particle extends backwards along its path.
        float left = area.X * size - longer, far = area.Max.X * size, low = area.Y * size, high = area.Max.Y * size;
        quad = new Quad
        {
            A = particle.Position + right * left + up * low,
            B = particle.Position + right * left + up * high,
            C = particle.Position + right * far + up * low,
            D = particle.Position + right * far + up * high,
            Uv = sprite?.UvArea ?? new Rect(0, 0, 1, 1),
            Style = style,
        };
        return true;
    }

    static void Place(ref Quad quad, in Matrix4x4 matrix)
    {
        quad.A = Vector3.Transform(quad.A, matrix);
        quad.B = Vector3.Transform(quad.B, matrix);
        quad.C = Vector3.Transform(quad.C, matrix);
        quad.D = Vector3.Transform(quad.D, matrix);
    }
}
