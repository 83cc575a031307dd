namespace Engine;

/// <summary>
/// Graphics that cut their shape out of others, as defined by the stencil values of their materials. One with "_StencilOp" 2 is invisible
/// itself, and later ones with "_StencilComp" 3 have a hole in its place.
/// </summary>
static class CutOuts
{
    static readonly int _operation = PropertyId.Of("_StencilOp"), _comparison = PropertyId.Of("_StencilComp");
    static readonly PropertySet _values = new();

    public static bool IsCutter(Material material) => material != Material.Plain && material.GetFloat(_operation) == 2;
    public static bool IsCut(Material material) => material != Material.Plain && material.GetFloat(_comparison) == 3;

    public static void Apply(Graphic cutter, ref Material material, ref PropertySet? own)
    {
        _values.CopyFrom(own);
        Mask.Write(_values, cutter.Rect, (cutter as Image)?.Sprite, isHole: true);
        (material, own) = (material.Masked, _values);
    }
}
