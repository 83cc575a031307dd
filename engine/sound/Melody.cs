using System.Globalization;

namespace Engine;

/// <summary>
/// Notes as text: <c>D4:2 F4:1 (A4) - | C3+E3+G3:4 x</c>. A number after the colon is the length in beats, which also applies to the
/// following notes. Brackets play softly, <c>-</c> is a rest, <c>+</c> combines notes to a chord, and <c>x</c> plays the voice at its own
/// pitch. Bar lines are ignored.
/// </summary>
sealed record Melody(Melody.Note[] Notes, float Beats)
{
    /// <summary>Time and length are in beats, the pitch in hertz.</summary>
    public readonly record struct Note(float Beat, float Pitch, float Volume, float Beats);

    public static readonly Melody Silent = new([], 0);

    const float Soft = 0.55f;

    public static Melody Read(string[] lines, string place)
    {
        List<Note> notes = [];
        float beat = 0, length = 1;

        foreach (var word in lines.SelectMany(line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries)))
        {
            if (word == "|") continue;

            var colon = word.IndexOf(':');
            var sound = colon < 0 ? word : word[..colon];
            if (colon >= 0 && !(float.TryParse(word[(colon + 1)..], CultureInfo.InvariantCulture, out length) && length is > 0 and < 1_000))
                throw new FormatException($"{place}: '{word}' has no length");

            var isSoft = sound.StartsWith('(') && sound.EndsWith(')');
            if (isSoft) sound = sound[1..^1];
            if (sound != "-")
                foreach (var name in sound.Split('+'))
                    notes.Add(
                        new(beat, PitchOf(name) ?? throw new FormatException($"{place}: '{word}' is no note"), isSoft ? Soft : 1, length));
            beat += length;
        }

        SoundPatch.Demand(notes.Count > 0, $"{place} needs notes");
        return new([.. notes], beat);
    }

    /// <summary>Returns the frequency in hertz of a note like A4, F#3 or Bb2.</summary>
    static float? PitchOf(string name)
    {
        if (name == "x") return 1;
        if (name.Length is < 2 or > 3 || !char.IsAsciiDigit(name[^1])) return null;

        var step = "C D EF G A B".IndexOf(name[0]);
        if (step < 0 || name[0] == ' ') return null;
        if (name.Length == 3)
            switch (name[1])
            {
                case '#': step++; break;
                case 'b': step--; break;
                default: return null;
            }

        var semitonesFromA4 = step - 9 + (name[^1] - '4') * 12;
        return 440 * MathF.Pow(2, semitonesFromA4 / 12f);
    }
}
