namespace Norvane;

/// <summary>Moves an object to the centre of its children, and can sort them, without moving the children in the world.</summary>
[Toolkit]
public class CenterPivot : Component
{
    readonly Dictionary<Transform, Vector3> _children = [];
    Vector3 _currentCenter;
    /// <summary>The minimum height of a child relative to the object, if <see cref="LimitY"/> is set.</summary>
    public float minY;

    public void CenterUsingPivots() => Center(static child => child.Position);

    /// <summary>Uses the centres of the children's renderers, if they have any.</summary>
    public void CenterUsingRenderers() =>
        Center(static child => child.TryGetComponent<Renderer>(out var shown) ? shown.Bounds.Center : child.Position);

    /// <summary>Moves the object to the middle of the lower edge of the first child's renderer.</summary>
    public void CenterUsingRenderersYBottom()
    {
        LogChildCount();
        var first = transform.GetChild(0);
        var bounds = first.GetComponent<Renderer>()!.Bounds;
        _currentCenter = bounds.Center.WithY(bounds.Min.Y);
        _children.Clear();
        _children[first] = first.Position;
        MoveToCenter();
    }

    public void LimitY()
    {
        foreach (var child in transform.Children)
            if (child.LocalPosition.Y < minY) child.LocalPosition = child.LocalPosition.WithY(minY);
    }

    /// <summary>Sorts the children from left to right.</summary>
    public void SortByX() => Sort(static child => child.Position.X);

    /// <summary>Sorts the children from bottom to top.</summary>
    public void SortByY() => Sort(static child => child.Position.Y);

    /// <summary>Transfers the object's own scale to its children.</summary>
    public void UniformScale()
    {
        var scales = new List<Vector3>();
        foreach (var child in transform.Children)
        {
            Log.Info("item pos : " + child.Position.X, this);
            scales.Add(child.WorldScale);
        }
        transform.LocalScale = Vector3.One;
        for (var i = 0; i < scales.Count; i++) transform.GetChild(i).LocalScale = scales[i];
    }

    void Center(Func<Transform, Vector3> placeOf)
    {
        LogChildCount();
        if (transform.ChildCount == 0) return;
        _children.Clear();
        _currentCenter = Vector3.Zero;
        foreach (var child in transform.Children)
        {
            _children[child] = child.Position;
            _currentCenter += placeOf(child);
        }
        _currentCenter /= _children.Count;
        MoveToCenter();
    }

    void MoveToCenter()
    {
        transform.Position = _currentCenter;
        foreach (var (child, place) in _children) child.Position = place;
    }

    void Sort(Func<Transform, float> keyOf)
    {
        var order = transform.Children.ToArray().OrderBy(keyOf).ToArray();
        foreach (var child in order)
        {
            Log.Info("item pos : " + keyOf(child), this);
            child.SetAsLastSibling();
        }
    }

    void LogChildCount() => Log.Info("Child Count : " + transform.ChildCount, this);
}

/// <summary>Gives an object the same world scale on several axes.</summary>
[Toolkit]
public class UniformScaled : Component
{
    public V3AxisCombination Axis;
    /// <summary>Whether the smallest or the largest scale is used.</summary>
    public MinMaxValueType ScaleType;

    protected override void WhenStarted() => ScaleUniform();

    public void ScaleUniform()
    {
        var size = transform.WorldScale;
        var compared = Axis switch
        {
            V3AxisCombination.XZ => size.WithY(size.X),
            V3AxisCombination.YZ => size.WithX(size.Y),
            V3AxisCombination.XY => size.WithZ(size.X),
            _ => size,
        };
        transform.SetGlobalScale(size.Set(new(HVectorMath.GetMinOrMaxValue(ScaleType, compared)), Axis));
    }
}
