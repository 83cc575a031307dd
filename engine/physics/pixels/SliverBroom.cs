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
    readonly List<int> thin = [], sliver = [], rims = [], crumb = [];
    readonly HashSet<int> seen = [], visited = [], held = [];

    PixelField field = null!;
    int thickness;
    PixelRect sliverArea, rimArea;
    bool touchesEdge;

    /// <summary>If there is a list, the emptied pixels are added to it.</summary>
    /// <param name="changed">Where pixels have been removed since the last call.</param>
    /// <returns>The rectangle around the changes.</returns>
    public PixelRect Sweep(PixelField field, PixelRect changed, int thickness, List<int>? emptied)
    {
        var swept = default(PixelRect);
        if (changed.IsEmpty) return swept;
        (this.field, this.thickness) = (field, thickness);
        FindThin(new(Math.Max(changed.MinX - thickness - 1, 0), Math.Max(changed.MinY - thickness - 1, 0),
            Math.Min(changed.MaxX + thickness + 1, field.Width), Math.Min(changed.MaxY + thickness + 1, field.Height)));
        seen.Clear();
        held.Clear();
        foreach (var first in thin)
        {
            if (!IsSolid(first) || !seen.Add(first)) continue;
            Follow(first);
            if (IsBluntTooth) continue;
            swept.Add(sliverArea);
            swept.Add(rimArea);
            Empty(sliver, emptied);
            foreach (var index in rims)
            {
                if (!IsSolid(index)) continue;
                // The remaining pixels get the dark edge of a cut, or are removed too if nothing holds them.
                if (IsCrumb(index))
                {
                    foreach (var pixel in crumb) swept.Add(AreaOf(pixel));
                    Empty(crumb, emptied);
                }
                else field.Pixels[index] = new(RimShade, RimShade, RimShade, field.Pixels[index].A);
            }
        }
        return swept;
    }

    bool IsBluntTooth => rims.Count > 0 && !touchesEdge && Longest(rimArea) <= thickness + 2 && Longest(sliverArea) < thickness;

    static int Longest(PixelRect rect) => Math.Max(rect.MaxX - rect.MinX, rect.MaxY - rect.MinY);

    bool IsSolid(int index) => field.Pixels[index].A >= PixelField.SolidFrom;

    PixelRect AreaOf(int index)
    {
        var (x, y) = (index % field.Width, index / field.Width);
        return new(x, y, x + 1, y + 1);
    }

    void Empty(List<int> indexes, List<int>? emptied)
    {
        field.Recount();
        emptied?.AddRange(indexes);
        foreach (var index in indexes) field.Pixels[index].A = 0;
    }

    /// <summary>Finds the last pixel of each thin run of solid pixels.</summary>
    void FindThin(PixelRect area)
    {
        thin.Clear();
        // The number of solid pixels in a row below the current one, by column. A run that starts outside counts as thick.
        Span<int> below = stackalloc int[area.MaxX - area.MinX];
        below.Fill(thickness + 1);
        for (var y = area.MinY; y < area.MaxY; y++)
        {
            var row = field.Pixels.AsSpan(y * field.Width, field.Width);
            var left = thickness + 1;
            for (var x = area.MinX; x < area.MaxX; x++)
            {
                ref var under = ref below[x - area.MinX];
                if (row[x].A >= PixelField.SolidFrom)
                {
                    left++;
                    under++;
                    continue;
                }
                if (left > 0 && left <= thickness) thin.Add(y * field.Width + x - 1);
                if (under > 0 && under <= thickness) thin.Add((y - 1) * field.Width + x);
                left = under = 0;
            }
        }
    }

    /// <summary>Collects the thin pixels that are connected to this one, and the thick ones around them.</summary>
    void Follow(int first)
    {
        sliver.Clear();
        rims.Clear();
        (sliverArea, rimArea, touchesEdge) = (default, default, false);
        sliver.Add(first);
        for (var i = 0; i < sliver.Count; i++)
        {
            var (x, y) = (sliver[i] % field.Width, sliver[i] / field.Width);
            sliverArea.Add(new(x, y, x + 1, y + 1));
            Visit(x - 1, y);
            Visit(x + 1, y);
            Visit(x, y - 1);
            Visit(x, y + 1);
        }

        void Visit(int x, int y)
        {
            if (x < 0 || y < 0 || x >= field.Width || y >= field.Height)
            {
                touchesEdge = true;
                return;
            }
            var index = y * field.Width + x;
            if (!IsSolid(index)) return;
            if (IsThin(x, y))
            {
                if (seen.Add(index)) sliver.Add(index);
                return;
            }
            rims.Add(index);
            rimArea.Add(new(x, y, x + 1, y + 1));
        }
    }

    /// <summary>Returns whether a solid pixel is between two nearby empty ones.</summary>
    bool IsThin(int x, int y)
    {
        var (width, height, pixels) = (field.Width, field.Height, field.Pixels);
        var index = y * width + x;
        return Reach(x, -1) + Reach(width - 1 - x, 1) < thickness || Reach(y, -width) + Reach(height - 1 - y, width) < thickness;

        // Returns the number of solid pixels in that direction.
        int Reach(int room, int step)
        {
            for (var i = 1; i <= thickness; i++)
            {
                if (i > room) return thickness;
                if (pixels[index + i * step].A < PixelField.SolidFrom) return i - 1;
            }
            return thickness;
        }
    }

    /// <summary>Returns whether the solid pixels around this one are few and float freely, and collects them.</summary>
    bool IsCrumb(int first)
    {
        var most = LargestCrumb * thickness * thickness;
        var (width, height) = (field.Width, field.Height);
        visited.Clear();
        crumb.Clear();
        Add(first);
        for (var i = 0; i < crumb.Count; i++)
        {
            var (x, y) = (crumb[i] % width, crumb[i] / width);
            if (crumb.Count <= most && x > 0 && y > 0 && x < width - 1 && y < height - 1 && !held.Contains(crumb[i]))
            {
                Add(crumb[i] - 1);
                Add(crumb[i] + 1);
                Add(crumb[i] - width);
                Add(crumb[i] + width);
                continue;
            }
            held.UnionWith(crumb);
            return false;
        }
        return true;

        void Add(int index)
        {
            if (IsSolid(index) && visited.Add(index)) crumb.Add(index);
        }
    }
}
