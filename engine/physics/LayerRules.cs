namespace Engine;

/// <summary>
/// Defines which layers collide with each other. This only applies to contacts; triggers and queries include all layers. Two layers collide
/// if either one lists the other. If there are no rules, all layers collide.
/// </summary>
public static class LayerRules
{
    static readonly int[] _touched = new int[Layers.Count];

    static LayerRules()
    {
        Statics.OnReset(TouchAll);
        TouchAll();
    }

    public static void TouchAll() => Array.Fill(_touched, Layers.Everything);
    public static void TouchNone() => Array.Clear(_touched);

    public static void Touch(int layer, int other)
    {
        _touched[layer] |= 1 << other;
        _touched[other] |= 1 << layer;
    }

    /// <summary>Returns a mask of the layers that collide with this one.</summary>
    public static int TouchedBy(int layer) => _touched[layer];
}

/// <summary>Reads the layer names and collision rules before all files that refer to layers.</summary>
sealed class LayerLoader : IContentLoader
{
    public string Files => "layers/";

    public IEnumerable<DataAsset> Load(ContentFile file)
    {
        var layers = ContentNode.Parse(file).Members;
        foreach (var (name, layer) in layers)
        {
            var number = layer.Required("number");
            if (number.AsNumber<int>() is < 0 or >= Layers.Count) throw number.Wrong($"Layers have numbers from 0 to {Layers.Count - 1}.");
            Layers.Name(number.AsNumber<int>(), name);
        }
        LayerRules.TouchNone();
        foreach (var (_, layer) in layers)
            foreach (var other in layer.Member("touches")?.AsList() ?? [])
                LayerRules.Touch(layer.Required("number").AsNumber<int>(), Layers.Number(other));
        return [];
    }
}
