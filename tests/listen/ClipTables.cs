using Engine;

namespace Listen;

/// <summary>The figures of effects and music, each beside its own kind.</summary>
static class ClipTables
{
    /// <summary>How far a sound may be from the middle of its level. A loop, which lasts, must leave room for the music instead.</summary>
    const float MostOffLevel = 3.5f, LoudestLoop = -22;
    const float MostLostOnSmallSpeaker = 9;
    /// <summary>How far a steady sound may dip, and how little two effects may differ.</summary>
    const float DeepestDip = 3.5f, LeastDifference = 6;
    /// <summary>How far the octave around 4 kHz may lie below the strongest one before a piece sounds muffled.</summary>
    const float LeastTreble = -28;

    /// <summary>The loudest come first.</summary>
    /// <param name="effects">All of them, for the comparison.</param>
    public static Table OfEffects(List<Rendering> effects, Func<string, bool> isChosen)
    {
        var table = new Table("effect", "level", "s", "loudest", "small", "peak", "dip", "most like");
        foreach (var level in effects.GroupBy(effect => effect.Level).OrderByDescending(level => level.Max(effect => effect.Loudest)))
        {
            var strokes = level.Where(effect => !effect.IsLoop).DefaultIfEmpty(level.First()).Select(effect => effect.Loudest).Order().ToArray();
            var middle = strokes[strokes.Length / 2];
            foreach (var effect in level.Where(effect => isChosen(effect.Name)).OrderByDescending(effect => effect.Loudest))
            {
                var (difference, twin) = effects.Where(other => other != effect)
                    .Select(other => (Difference: effect.Spectrogram.DifferenceTo(other.Spectrogram), other.Name)).Min();
                table.Add(
                    effect.Name, level.Key.ToString(), Cell.Of(effect.Length),
                    Cell.Of(effect.Loudest, effect.IsLoop ? effect.Loudest > LoudestLoop : Math.Abs(effect.Loudest - middle) > MostOffLevel),
                    Cell.Of(effect.OnSmallSpeaker, effect.Loudest - effect.OnSmallSpeaker > MostLostOnSmallSpeaker),
                    Cell.Of(effect.Peak, effect.Peak > Loudness.HighestPeak),
                    effect.IsLoop ? Cell.Of(effect.Dip, effect.DipsAtSeam && effect.Dip > DeepestDip) : "",
                    new($"{difference:0.0} {twin}", difference < LeastDifference));
            }
        }
        return table;
    }

    public static Table OfMusic(List<Rendering> pieces)
    {
        var table = new Table("music", "s", "whole", "loudest", "peak", "treble", "");
        foreach (var piece in pieces.OrderBy(piece => piece.Name, StringComparer.Ordinal))
        {
            var treble = piece.Spectrogram.Treble;
            table.Add(
                piece.Name, Cell.Of(piece.Length), Cell.Of(piece.Whole), Cell.Of(piece.Loudest), Cell.Of(piece.Peak, piece.Peak > Loudness.HighestPeak),
                Cell.Of(treble, treble < LeastTreble), "");
        }
        return table;
    }
}
