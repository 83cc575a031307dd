namespace Blastrix;

public static class FittingText
{
    /// <summary>Writes one line, in a smaller font if the label has no room for it.</summary>
    public static void WriteFitting(this Label label, string text, float largestSize)
    {
        (label.Text, label.FontSize) = (text, largestSize);
        var room = ((RectTransform)label.transform).Rect.Width;
        if (label.PreferredWidth > room) label.FontSize = largestSize * room / label.PreferredWidth;
    }
}
