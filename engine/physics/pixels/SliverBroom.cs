namespace Engine;

/// <summary>
/// Removes thin remains: parts that are at most this many pixels thick along a row or column, and connect two pieces of rock, float freely
/// or end in a point. Thicker bumps stay. The rock continues beyond the field's edges, so nothing is thin there.
/// </summary>
sealed class SliverBroom
{
    public static readonly SliverBroom Shared = new();

    /// <summary>The shade of the edge that is left where something was removed.</summary>
    const int RimShade = 40;
    /// <summary>In pixels, for each square of the removed thickness.</summary>
    const int LargestCrumb = 10;

    // Temporary collections, which are kept so that digging allocates nothing.
    readonly List<int> _thin = [], _sliver = [], _rims = [], _crumb = [];
    readonly HashSet<int> _seen = [], _visited = [], _held = [];

    PixelField _field = null!;
    int _thickness;
    PixelRect _sliverArea, _rimArea;
    bool _touchesEdge;

    /// <summary>If there is a list, the emptied pixels are added to it.</summary>
    /// <param name="changed">Where pixels have been removed since the last call.</param>
    /// <returns>The rectangle around the changes.</returns>
    public PixelRect Sweep(PixelField field, PixelRect changed, int thickness, List<int>? emptied)
    {
        var swept = default(PixelRect);
        if (changed.IsEmpty) return swept;
        (_field, _thickness) = (field, thickness);
        FindThin(new(Math.Max(changed.MinX - thickness - 1, 0), Math.Max(changed.MinY - thickness - 1, 0),
            Math.Min(changed.MaxX + thickness + 1, field.Width), Math.Min(changed.MaxY + thickness + 1, field.Height)));
        _seen.Clear();
        _held.Clear();
        foreach (var first in _thin)
        {
            if (!IsSolid(first) || !_seen.Add(first)) continue;
            Follow(first);
            if (IsBluntTooth) continue;
            swept.Add(_sliverArea);
            swept.Add(_rimArea);
            Empty(_sliver, emptied);
            foreach (var index in _rims)
            {
                if (!IsSolid(index)) continue;
                // The remaining pixels get the dark edge of a cut, or are removed too if nothing holds them.
                if (IsCrumb(index))
                {
                    foreach (var pixel in _crumb) swept.Add(AreaOf(pixel));
                    Empty(_crumb, emptied);
                }
                else field.Pixels[index] = new(RimShade, RimShade, RimShade, field.Pixels[index].A);
            }
        }
        return swept;
    }

    bool IsBluntTooth => _rims.Count > 0 && !_touchesEdge && Longest(_rimArea) <= _thickness + 2 && Longest(_sliverArea) < _thickness;

    static int Longest(PixelRect rect) => Math.Max(rect.MaxX - rect.MinX, rect.MaxY - rect.MinY);

    bool IsSolid(int index) => _field.Pixels[index].A >= PixelField.SolidFrom;

    PixelRect AreaOf(int index)
    {
        var (x, y) = (index % _field.Width, index / _field.Width);
        return new(x, y, x + 1, y + 1);
    }

    void Empty(List<int> indexes, List<int>? emptied)
    {
        _field.Recount();
        emptied?.AddRange(indexes);
        foreach (var index in indexes) _field.Pixels[index].A = 0;
    }

    /// <summary>Finds the last pixel of each thin run of solid pixels.</summary>
    void FindThin(PixelRect area)
    {
        _thin.Clear();
        // The number of solid pixels in a row below the current one, by column. A run that starts outside counts as thick.
        Span<int> below = stackalloc int[area.MaxX - area.MinX];
        below.Fill(_thickness + 1);
        for (var y = area.MinY; y < area.MaxY; y++)
        {
            var row = _field.Pixels.AsSpan(y * _field.Width, _field.Width);
            var left = _thickness + 1;
            for (var x = area.MinX; x < area.MaxX; x++)
            {
                ref var under = ref below[x - area.MinX];
                if (row[x].A >= PixelField.SolidFrom)
                {
                    left++;
                    under++;
                    continue;
                }
                if (left > 0 && left <= _thickness) _thin.Add(y * _field.Width + x - 1);
                if (under > 0 && under <= _thickness) _thin.Add((y - 1) * _field.Width + x);
                left = under = 0;
            }
        }
    }

    /// <summary>Collects the thin pixels that are connected to this one, and the thick ones around them.</summary>
    void Follow(int first)
    {
        _sliver.Clear();
        _rims.Clear();
        (_sliverArea, _rimArea, _touchesEdge) = (default, default, false);
        _sliver.Add(first);
        for (var i = 0; i < _sliver.Count; i++)
        {
            var (x, y) = (_sliver[i] % _field.Width, _sliver[i] / _field.Width);
            _sliverArea.Add(new(x, y, x + 1, y + 1));
            Visit(x - 1, y);
            Visit(x + 1, y);
            Visit(x, y - 1);
            Visit(x, y + 1);
        }

        void Visit(int x, int y)
        {
            if (x < 0 || y < 0 || x >= _field.Width || y >= _field.Height)
            {
                _touchesEdge = true;
                return;
            }
            var index = y * _field.Width + x;
            if (!IsSolid(index)) return;
            if (IsThin(x, y))
            {
                if (_seen.Add(index)) _sliver.Add(index);
                return;
            }
            _rims.Add(index);
            _rimArea.Add(new(x, y, x + 1, y + 1));
        }
    }

    /// <summary>Returns whether a solid pixel is between two nearby empty ones.</summary>
    bool IsThin(int x, int y)
    {
        var (width, height, pixels) = (_field.Width, _field.Height, _field.Pixels);
        var index = y * width + x;
        return Reach(x, -1) + Reach(width - 1 - x, 1) < _thickness || Reach(y, -width) + Reach(height - 1 - y, width) < _thickness;

        // Returns the number of solid pixels in that direction.
        int Reach(int room, int step)
        {
            for (var i = 1; i <= _thickness; i++)
            {
                if (i > room) return _thickness;
                if (pixels[index + i * step].A < PixelField.SolidFrom) return i - 1;
            }
            return _thickness;
        }
    }

    /// <summary>Returns whether the solid pixels around this one are few and float freely, and collects them.</summary>
    bool IsCrumb(int first)
    {
        var most = LargestCrumb * _thickness * _thickness;
        var (width, height) = (_field.Width, _field.Height);
        _visited.Clear();
        _crumb.Clear();
        Add(first);
        for (var i = 0; i < _crumb.Count; i++)
        {
            var (x, y) = (_crumb[i] % width, _crumb[i] / width);
            if (_crumb.Count <= most && x > 0 && y > 0 && x < width - 1 && y < height - 1 && !_held.Contains(_crumb[i]))
            {
                Add(_crumb[i] - 1);
                Add(_crumb[i] + 1);
                Add(_crumb[i] - width);
                Add(_crumb[i] + width);
                continue;
            }
            _held.UnionWith(_crumb);
            return false;
        }
        return true;

        void Add(int index)
        {
            if (IsSolid(index) && _visited.Add(index)) _crumb.Add(index);
        }
    }
}
