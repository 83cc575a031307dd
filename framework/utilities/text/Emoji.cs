using System.Text;

namespace Norvane;

/// <summary>An emoji, defined by its code points.</summary>
public class Emoji(int[]? codes)
{
    public int[]? codes = codes;

    public Emoji(int code) : this([code]) { }

    public override string ToString() => string.Concat((codes ?? []).Select(code => new Rune(code)));
}
