namespace Engine;

/// <summary>
/// Base class for components that draw something in the world. The drawing order is by sorting layer, then by order, then from far to near,
/// then by when the renderers were enabled.
/// </summary>
public abstract class Renderer : Component
{
    internal static readonly Roll<Renderer> Visible = new();

    [Authored] List<Material> _materials = [];
    [Authored] int _sortingLayer;
    [Authored, DrawOrder] int _sortingOrder;
    [Authored] bool _isLit = true;

    PropertySet? _properties;
    bool _hasOwnMaterial;

    public int SortingLayer { get => _sortingLayer; set => _sortingLayer = value; }
    public int SortingOrder { get => _sortingOrder; set => _sortingOrder = value; }

    /// <summary>Whether daylight and lamps affect it.</summary>
    public bool IsLit { get => _isLit; set => _isLit = value; }

    /// <summary>The box around it in the world, which is also available while it is disabled.</summary>
    public Bounds Bounds => BoundsIn(transform.LocalToWorld);

    /// <summary>The material that it shares with others. Setting it removes a private copy.</summary>
    public Material? SharedMaterial
    {
        get => _materials is [var first, ..] ? first : null;
        set => SharedMaterials = value is null ? [] : [value];
    }

    public IReadOnlyList<Material> SharedMaterials
    {
        get => _materials;
        set
        {
            _materials = [.. value];
            _hasOwnMaterial = false;
        }
    }

    /// <summary>The renderer's own copy of its material, which is created on first use. The caller can also assign one.</summary>
    public Material Material
    {
        get
        {
            if (!_hasOwnMaterial) Material = Objects.Clone(Look);
            return _materials[0];
        }
        set
        {
            _materials = [value, .. _materials.Skip(1)];
            _hasOwnMaterial = true;
        }
    }

    /// <summary>Reads the values that override those of the material.</summary>
    public void GetProperties(PropertySet into) => into.CopyFrom(_properties);

    /// <summary>Replaces all overriding values. Null or an empty set restores the material's values.</summary>
    public void SetProperties(PropertySet? values)
    {
        // Keep the empty set, because an object that flashed once will probably flash again.
        if (values is null or { IsEmpty: true }) _properties?.Clear();
        else (_properties ??= new()).CopyFrom(values);
    }

    public bool HasProperties => _properties is { IsEmpty: false };

    /// <summary>The material that is used for drawing.</summary>
    protected Material Look => _materials is [{ } first, ..] ? first : Material.Plain;
    protected PropertySet? Properties => HasProperties ? _properties : null;
    internal int Queue => Look.Queue;
    internal string ShaderTag => Look.Shader.Tag;

    /// <summary>Returns the box around the picture for the given transform.</summary>
    protected internal abstract Bounds BoundsIn(in Matrix4x4 toWorld);

    /// <summary>Adds its triangles in world space.</summary>
    protected internal abstract void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera);

    protected internal override void WhenEnabled() => Visible.Add(this);
    protected internal override void WhenDisabled() => Visible.Remove(this);

    /// <summary>Returns a vertex with the values that all vertices of the renderer share.</summary>
    protected Vertex Brush(Color color) => new()
    {
        Color = color,
        Lit = _isLit ? (byte)1 : (byte)0,
        Layer = (byte)sceneObject.Layer,
        Glow = Look.Blend == Blend.Add ? (byte)255 : (byte)0,
    };

    /// <summary>Returns the box around a flat rectangle.</summary>
    protected static Bounds BoundsOf(Rect area, in Matrix4x4 toWorld)
    {
        var half = area.Size / 2;
        var center = Vector3.Transform(area.Center.XYZ(), toWorld);
        return new(center, new(
            MathF.Abs(toWorld.M11 * half.X) + MathF.Abs(toWorld.M21 * half.Y),
            MathF.Abs(toWorld.M12 * half.X) + MathF.Abs(toWorld.M22 * half.Y),
            MathF.Abs(toWorld.M13 * half.X) + MathF.Abs(toWorld.M23 * half.Y)));
    }
}
