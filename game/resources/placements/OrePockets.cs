namespace Blastrix;

/// <summary>Draws strewn ore together into pockets, with calm rock between them. None is added or lost.</summary>
public static class OrePockets
{
    const float OresInPocket = 3.5f;
    /// <summary>The sides of the squares of ground that have one pocket each. Sparse ore stays apart rather than travel far.</summary>
    const float SmallestSquare = 3.5f, LargestSquare = 7;
    /// <summary>How far a pocket lies from the middle of its square at most, as a share of its side.</summary>
    const float Stray = 0.25f;
    const float Spacing = 0.42f, GoldenAngle = 137.5f;

    public static void Gather(List<Vector2> ores, float halfWidth, float top, float range)
    {
        if (ores.Count == 0) return;
        var side = MathF.Sqrt(halfWidth * 2 * range / ores.Count * OresInPocket).Clamp(SmallestSquare, LargestSquare);
        // Seeded by the draws, so that a reset map has its pockets elsewhere, and takes no further draws from the game.
        var dice = new Random(BitConverter.SingleToInt32Bits(ores[0].X));
        var pockets = new Dictionary<Vector2Int, (Vector2 Middle, float Turn, int Count)>();
        for (var i = 0; i < ores.Count; i++)
        {
            var square = new Vector2Int((int)MathF.Floor(ores[i].X / side), (int)MathF.Floor(ores[i].Y / side));
            if (!pockets.TryGetValue(square, out var pocket))
            {
                var within = new Vector2(dice.NextSingle(), dice.NextSingle()) * (Stray * 2) + new Vector2(0.5f - Stray);
                pocket = (((Vector2)square + within) * side, dice.Next(360), 0);
            }
            pockets[square] = pocket with { Count = pocket.Count + 1 };
            // Like the seeds of a sunflower: they fill a circle from its middle, and none touches another.
            var offset = (Vector2.UnitX * (Spacing * MathF.Sqrt(pocket.Count + 0.5f))).Rotate(pocket.Turn + GoldenAngle * pocket.Count);
            ores[i] = Vector2.Clamp(pocket.Middle + offset, new(-halfWidth, top - range), new(halfWidth, top));
        }
    }
}
