/*
 * Keeps one shared table of layer names, indexed by layer number, and turns names into bit masks.
 * Looking up an unknown name gives −1 or adds no bit when it comes from code, but throws when it
 * comes from a content node. LayerMask wraps such bits and reads itself from content through the
 * same table, so a layer must be named before content that mentions it is read.
 */
namespace Engine;

/// <summary>The names of the 32 object layers. Masks have one bit per layer.</summary>
public static class Layers
{
    public const int Count = 32;
    public const int Everything = -1;

    static readonly string[] _names = new string[Count];

    static Layers() => _names[0] = "Default";

    public static void Name(int layer, string name) => _names[layer] = name;
    public static string NameOf(int layer) => _names[layer] ?? "";

    /// <summary>Returns the layer's number, or −1 if there is no layer of that name.</summary>
    public static int Number(string name) => Array.IndexOf(_names, name);

    /// <summary>
    /// Throws on an unknown name so that the shift in LayerMask's Read only ever gets a number from
    /// 0 to 31.
    /// </summary>
    internal static int Number(ContentNode node) =>
        Number(node.AsText()) is >= 0 and var number ? number
            : throw node.Wrong($"Unknown layer {node}.{Spelling.Hint(node.AsText(), _names.OfType<string>())}");

    public static int Mask(params ReadOnlySpan<string> layers)
    {
        var mask = 0;
        foreach (var layer in layers)
            if (Number(layer) is >= 0 and var number) mask |= 1 << number;
        return mask;
    }
}

/// <summary>A set of layers. Content files write it as a list of names.</summary>
public struct LayerMask(int bits) : IEquatable<LayerMask>, IContentValue<LayerMask>
{
    [Authored] int _bits = bits;

    public readonly int Bits => _bits;
    /// <summary>
    /// The shift binds tighter than the and: with bits 9 (layers 0 and 3), layer 3 gives 9 &amp; 8,
    /// which is not 0.
    /// </summary>
    public readonly bool Contains(int layer) => (_bits & 1 << layer) != 0;
    public readonly bool Equals(LayerMask other) => _bits == other._bits;
    public override readonly bool Equals(object? other) => other is LayerMask mask && Equals(mask);
    public override readonly int GetHashCode() => _bits;

    static LayerMask IContentValue<LayerMask>.Read(ContentNode node)
    {
        // A single name is treated as a list of one, and an empty list gives 0, the mask without
        // layers.
        var bits = 0;
        foreach (var layer in node.Kind == NodeKind.List ? node.AsList() : [node])
            bits |= layer.Kind == NodeKind.Text && layer.AsText() == "Everything" ? Layers.Everything : 1 << Layers.Number(layer);
        return bits;
    }

    public static implicit operator int(LayerMask mask) => mask._bits;
    public static implicit operator LayerMask(int bits) => new(bits);
}
