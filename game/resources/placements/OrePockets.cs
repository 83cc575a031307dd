namespace Blastrix;

/// <summary>Moves distributed ore together into pockets, with empty rock between them. The number of pieces does not change.</summary>
public static class OrePockets
{
    const float OresInPocket = 3.5f;
    /// <summary>
    /// The size range of the squares that have one pocket each. Sparse ore stays separate, because it would have to move too far.
    /// </summary>
    const float SmallestSquare = 3.5f, LargestSquare = 7;
    /// <summary>The maximum distance of a pocket from the middle of its square, as a share of the square's size.</summary>
    const float Stray = 0.25f;
    const float Spacing = 0.42f, GoldenAngle = 137.5f;
    /// <summary>The rock that is behind the buttons and tabs of the base, where ore would peek out between them.</summary>
    const float CoveredHalfWidth = 3.3f, CoveredDepth = 3.8f;

    public static void Gather(List<Vector2> ores, float halfWidth, float top, float range)
    {
        if (ores.Count == 0) return;
        var side = MathF.Sqrt(halfWidth * 2 * range / ores.Count * OresInPocket).Clamp(SmallestSquare, LargestSquare);
        // Seed it with the first position. The pockets change when the map is reset, but no random numbers are taken from the game.
        var dice = new Random(BitConverter.SingleToInt32Bits(ores[0].X));
        var pockets = new Dictionary<Vector2Int, (Vector2 Middle, float Turn, int Count)>();
        for (var i = 0; i < ores.Count; i++)
        {
            var square = new Vector2Int((int)MathF.Floor(ores[i].X / side), (int)MathF.Floor(ores[i].Y / side));
            if (!pockets.TryGetValue(square, out var pocket))
            {
                var within = new Vector2(dice.NextSingle(), dice.NextSingle()) * (Stray * 2) + new Vector2(0.5f - Stray);
                pocket = (Uncover(((Vector2)square + within) * side), dice.Next(360), 0);
            }
            pockets[square] = pocket with { Count = pocket.Count + 1 };
            // Arrange them like the seeds of a sunflower, which fill a circle from the middle without overlapping.
            var offset = (Vector2.UnitX * (Spacing * MathF.Sqrt(pocket.Count + 0.5f))).Rotate(pocket.Turn + GoldenAngle * pocket.Count);
            ores[i] = Vector2.Clamp(pocket.Middle + offset, new(-halfWidth, top - range), new(halfWidth, top));
        }
    }

    static Vector2 Uncover(Vector2 pocket) =>
        MathF.Abs(pocket.X) < CoveredHalfWidth ? pocket with { Y = MathF.Min(pocket.Y, -CoveredDepth) } : pocket;
}
