using System.Globalization;
using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;
using System.Text;
using HarfBuzzSharp;
using SkiaSharp;

namespace Engine;

public enum FontWeight { Thin, Light, Regular, Medium, SemiBold, Bold, Black }

[Flags]
public enum FontStyle { Normal = 0, Bold = 1, Italic = 2 }

/// <summary>
/// The game's font, in seven weights, upright and italic. A face is a number: twice the weight, plus one for italic. All measures are
/// relative to the font size. Missing characters, such as Chinese names, are drawn with the system's fonts.
/// </summary>
static unsafe class Typeface
{
    /// <summary>
    /// The distance from the top of a line to the baseline, and from there to the bottom. Capital letters are vertically centred.
    /// </summary>
    public const float Ascent = 0.969f, Descent = 0.241f;

    // The font has no italics and no heaviest weight, so these are derived from others.
    const float Slant = -0.19f, Emboldening = 0.035f;

    static readonly SKTypeface?[] _weights = new SKTypeface[(int)FontWeight.Black];
    static readonly HarfBuzzSharp.Font?[] _shapers = new HarfBuzzSharp.Font[_weights.Length];
    static readonly Dictionary<int, SKTypeface?> _substitutes = [];
    static readonly Dictionary<(int Weight, int Character), float> _advances = [];
    static readonly Dictionary<(int Weight, int Before, int Character), float> _kernings = [];
    static readonly Lazy<Dictionary<string, (nint Data, int Size)>> _files = new(FindFiles);

    /// <summary>Loads the most common weight on a worker thread. Don't lay out any text until this has finished.</summary>
    public static Task Preload() => Task.Run(() => Kerning(Face(FontWeight.Bold, FontStyle.Normal), 'A', 'V'));

    public static byte Face(FontWeight weight, FontStyle style)
    {
        if ((style & FontStyle.Bold) != 0) weight = weight < FontWeight.Bold ? FontWeight.Bold : FontWeight.Black;
        return (byte)((int)weight * 2 + ((style & FontStyle.Italic) != 0 ? 1 : 0));
    }

    static bool IsBlack(int face) => face / 2 == (int)FontWeight.Black;
    static int WeightOf(int face) => Math.Min(face / 2, (int)FontWeight.Bold);

    /// <summary>Returns the distance from this character to the next one.</summary>
    public static float Advance(int face, int character)
    {
        var key = (face / 2, character);
        if (_advances.TryGetValue(key, out var known)) return known;
        if (IsInvisible(character)) return _advances[key] = 0;
        using var font = MakeFont(face, 1000, character);
        Span<float> widths = stackalloc float[1];
        font.GetGlyphWidths([font.GetGlyph(character)], widths, default);
        return _advances[key] = widths[0] / 1000 + (IsBlack(face) ? Emboldening : 0);
    }

    /// <summary>Returns the adjustment of the distance between two characters.</summary>
    public static float Kerning(int face, int before, int character)
    {
        if (before <= ' ' || character <= ' ') return 0;
        var key = (WeightOf(face), before, character);
        if (_kernings.TryGetValue(key, out var known)) return known;

        var shaper = _shapers[key.Item1] ??= MakeShaper(key.Item1);
        if (!shaper.TryGetGlyph((uint)before, out _) || !shaper.TryGetGlyph((uint)character, out _)) return _kernings[key] = 0;
        using var pair = new HarfBuzzSharp.Buffer();
        pair.AddCodepoints([before, character]);
        pair.GuessSegmentProperties();
        shaper.Shape(pair);
        var positions = pair.GetGlyphPositionSpan();
        // If the pair is combined to a single glyph, there is no distance to adjust.
        return _kernings[key] = positions.Length == 2 ? positions[0].XAdvance / 1000f - Advance(WeightOf(face) * 2, before) : 0;
    }

    /// <summary>
    /// Returns the outline of a character with its origin on the baseline and y pointing down. It can be widened by a stroke.
    /// </summary>
    public static SKPath Outline(int face, int character, float size, float stroke)
    {
        if (IsInvisible(character)) return new();
        using var font = MakeFont(face, size, character);
        var path = font.GetGlyphPath(font.GetGlyph(character)) ?? new SKPath();
        if (IsBlack(face)) stroke += size * Emboldening / 2;
        if (stroke <= 0) return path;

        using var pen = new SKPaint { Style = SKPaintStyle.StrokeAndFill, StrokeWidth = stroke * 2, StrokeJoin = SKStrokeJoin.Round };
        var wide = pen.GetFillPath(path) ?? new SKPath();
        path.Dispose();
        return wide;
    }

    /// <summary>Whether the character only affects how its neighbours are drawn, as in many emojis.</summary>
    static bool IsInvisible(int character) =>
        character is >= 0xFE00 and <= 0xFE0F
        || Rune.IsValid(character) && Rune.GetUnicodeCategory(new(character)) == UnicodeCategory.Format;

    /// <summary>Returns a system font with an outline for the character. Fonts that only have a bitmap of it are ignored.</summary>
    static SKTypeface? SubstituteFor(int character)
    {
        if (_substitutes.TryGetValue(character, out var known)) return known;
        var found = SKFontManager.Default.MatchCharacter(character);
        if (found is null) return _substitutes[character] = null;
        using var font = new SKFont(found, 100);
        using var path = font.GetGlyphPath(font.GetGlyph(character));
        return _substitutes[character] = path is { IsEmpty: false } ? found : null;
    }

    static SKFont MakeFont(int face, float size, int character)
    {
        var font = new SKFont(_weights[WeightOf(face)] ??= MakeTypeface(WeightOf(face)), size)
        {
            Hinting = SKFontHinting.None,
            Subpixel = true,
            LinearMetrics = true,
            SkewX = face % 2 == 1 ? Slant : 0,
        };
        if (!font.ContainsGlyph(character) && SubstituteFor(character) is { } substitute) font.Typeface = substitute;
        return font;
    }

    static SKTypeface MakeTypeface(int weight)
    {
        var (data, size) = File(weight);
        using var file = SKData.Create(data, size);
        return SKTypeface.FromData(file);
    }

    static HarfBuzzSharp.Font MakeShaper(int weight)
    {
        var (data, size) = File(weight);
        var font = new HarfBuzzSharp.Font(new Face(new HarfBuzzSharp.Blob(data, size, MemoryMode.ReadOnly), 0));
        font.SetScale(1000, 1000);
        return font;
    }

    static (nint Data, int Size) File(int weight) => _files.Value[$"Inter-{(FontWeight)weight}.ttf"];

    /// <summary>
    /// Finds the font files. The typeface's assembly is embedded in this one, and has a resource with an index of paths, offsets and sizes,
    /// followed by the files. They are used directly from the program's memory.
    /// </summary>
    static Dictionary<string, (nint, int)> FindFiles()
    {
        var stream = (UnmanagedMemoryStream)typeof(Typeface).Assembly.GetManifestResourceStream("Typeface")!;
        using var assembly = new PEReader(stream.PositionPointer, (int)stream.Length);
        var names = assembly.GetMetadataReader();
        var resource = names.GetManifestResource(names.ManifestResources.First());
        var section = assembly.GetSectionData(assembly.PEHeaders.CorHeader!.ResourcesDirectory.RelativeVirtualAddress);
        var data = section.Pointer + resource.Offset + sizeof(int); // it starts with its length

        using var index = new BinaryReader(new UnmanagedMemoryStream(data, *(int*)(data - sizeof(int))), Encoding.UTF8);
        var start = index.ReadInt32() + 4;
        index.ReadInt32(); // skip the version
        var found = new Dictionary<string, (nint, int)>();
        for (var count = index.ReadInt32(); count > 0; count--)
        {
            var path = index.ReadString();
            var (place, size) = (index.ReadInt32(), index.ReadInt32());
            if (path.EndsWith(".ttf")) found[Path.GetFileName(path)] = ((nint)(data + start + place), size);
        }
        return found;
    }
}
