namespace Engine;

/// <summary>
/// Which layers are solid to each other. It holds for contacts only: triggers and queries see every layer. Two layers touch
/// when either names the other; until rules are given, all do.
/// </summary>
public static class LayerRules
{
    static readonly int[] touched = new int[Layers.Count];

    static LayerRules()
    {
        Statics.OnReset(TouchAll);
        TouchAll();
    }

    public static void TouchAll() => Array.Fill(touched, Layers.Everything);
    public static void TouchNone() => Array.Clear(touched);

    public static void Touch(int layer, int other)
    {
        touched[layer] |= 1 << other;
        touched[other] |= 1 << layer;
    }

    /// <summary>The layers that are solid to this one, as a mask.</summary>
    public static int TouchedBy(int layer) => touched[layer];
}
