using System.Text;

namespace Norvane;

/// <summary>A picture sign given by its code points, as text.</summary>
public class Emoji(int[]? codes)
{
    public int[]? codes = codes;

    public Emoji(int code) : this([code]) { }

    public override string ToString() => string.Concat((codes ?? []).Select(code => new Rune(code)));
}
