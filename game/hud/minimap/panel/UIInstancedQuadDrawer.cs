namespace Blastrix;

/// <summary>
/// Draws any number of textured quads in one mesh. It keeps the caller's lists: call <see cref="Refresh"/> after changing them.
/// </summary>
public class UIInstancedQuadDrawer : Graphic, IAnimated
{
    [Authored] Texture? _texture;
    [Authored] RectTransform? _maskingRect;
    List<Vector2>? _instancePositions, _instanceSizes;

    public Texture? Texture { get => _texture; set => Change(ref _texture, value); }
    /// <summary>If set, only quads whose centre lies inside it are drawn.</summary>
    public RectTransform? MaskingRect { get => _maskingRect; set => Change(ref _maskingRect, value); }
    /// <summary>The centres, as fractions of the graphic's size, measured from its pivot.</summary>
    public List<Vector2>? InstancePositions { get => _instancePositions; set => Change(ref _instancePositions, value); }
    /// <summary>Half the size of each quad, in canvas units.</summary>
    public List<Vector2>? InstanceSizes { get => _instanceSizes; set => Change(ref _instanceSizes, value); }

    protected override Texture? DrawnTexture => _texture;

    public void SetPositions(List<Vector2> positions, List<Vector2> sizes)
    {
        if (positions.Count != sizes.Count)
        {
            Log.Error("Positions and sizes count must be equal", this);
            return;
        }
        (_instancePositions, _instanceSizes) = (positions, sizes);
        Refresh();
    }

    public void Clear() => InstancePositions = InstanceSizes = null;
    public void Refresh() => MarkShapeChanged();
    void IAnimated.WhenAnimated() => Refresh();

    public void ModifySizes(Vector2 size)
    {
        if (_instanceSizes is null) return;
        for (var i = 0; i < _instanceSizes.Count; i++) _instanceSizes[i] += size;
        Refresh();
    }

    protected override void Paint(CanvasMesh mesh)
    {
        if (_texture is null || _instancePositions is null || _instanceSizes is null) return;
        var (size, mask) = (Rect.Rect.Size, _maskingRect?.RectIn(transform));
        Color32 color = Color;
        for (var i = 0; i < _instancePositions.Count; i++)
        {
            var center = _instancePositions[i] * size;
            if (mask is { } area && !area.Contains(center)) continue;
            mesh.AddQuad(new(center - _instanceSizes[i], _instanceSizes[i] * 2), new(0, 0, 1, 1), color);
        }
    }

    void Change<T>(ref T field, T value)
    {
        field = value;
        Refresh();
    }
}
