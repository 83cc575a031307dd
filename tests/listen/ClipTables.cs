using Engine;

namespace Listen;

/// <summary>Tables with the measurements of effects and music.</summary>
static class ClipTables
{
    /// <summary>
    /// How far a sound may deviate from the middle of its level. Loops are continuous and must leave room for the music, so they have a
    /// maximum instead.
    /// </summary>
    const float MaxOffLevel = 3.5f, LoudestLoop = -22;
    const float MaxLostOnSmallSpeaker = 9;
    /// <summary>The largest allowed dip in a steady sound, and the smallest allowed difference between two effects.</summary>
    const float DeepestDip = 3.5f, MinDifference = 6;
    /// <summary>
    /// The lowest allowed level of the octave around 4 kHz relative to the strongest one. Below that, a piece sounds muffled.
    /// </summary>
    const float MinTreble = -28;

    /// <summary>The loudest effects come first.</summary>
    /// <param name="effects">All effects, for the comparison.</param>
    public static Table OfEffects(List<Rendering> effects, Func<string, bool> isChosen)
    {
        var table = new Table("effect", "level", "s", "loudest", "small", "peak", "dip", "most like");
        foreach (var level in effects.GroupBy(effect => effect.Level).OrderByDescending(level => level.Max(effect => effect.Loudest)))
        {
            var strokes = level.Where(effect => !effect.IsLoop).DefaultIfEmpty(level.First()).Select(effect => effect.Loudest)
                .Order().ToArray();
            var middle = strokes[strokes.Length / 2];
            foreach (var effect in level.Where(effect => isChosen(effect.Name)).OrderByDescending(effect => effect.Loudest))
            {
                var (difference, twin) = effects.Where(other => KindOf(other) != KindOf(effect))
                    .Select(other => (Difference: effect.Spectrogram.DifferenceTo(other.Spectrogram), other.Name)).Min();
                table.Add(
                    effect.Name, level.Key.ToString(), Cell.Of(effect.Length),
                    Cell.Of(effect.Loudest, effect.IsLoop ? effect.Loudest > LoudestLoop : Math.Abs(effect.Loudest - middle) > MaxOffLevel),
                    Cell.Of(effect.OnSmallSpeaker, effect.Loudest - effect.OnSmallSpeaker > MaxLostOnSmallSpeaker),
                    Cell.Of(effect.Peak, effect.Peak > Loudness.HighestPeak),
                    effect.IsLoop ? Cell.Of(effect.Dip, effect.DipsAtSeam && effect.Dip > DeepestDip) : "",
                    new($"{difference:0.0} {twin}", difference < MinDifference));
            }
        }
        return table;
    }

    /// <summary>Variants of a sound only differ by the number at the end of their names.</summary>
    static string KindOf(Rendering effect) => effect.Name.TrimEnd("0123456789".ToCharArray());

    public static Table OfMusic(List<Rendering> pieces)
    {
        var table = new Table("music", "s", "whole", "loudest", "peak", "treble", "");
        foreach (var piece in pieces.OrderBy(piece => piece.Name, StringComparer.Ordinal))
        {
            var treble = piece.Spectrogram.Treble;
            table.Add(
                piece.Name, Cell.Of(piece.Length), Cell.Of(piece.Whole), Cell.Of(piece.Loudest),
                Cell.Of(piece.Peak, piece.Peak > Loudness.HighestPeak),
                Cell.Of(treble, treble < MinTreble), "");
        }
        return table;
    }
}
