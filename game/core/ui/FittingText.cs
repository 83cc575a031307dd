namespace Blastrix;

public static class FittingText
{
    /// <summary>Shows a single line, with a smaller font if it does not fit the label.</summary>
    public static void WriteFitting(this Label label, string text, float largestSize)
    {
        (label.Text, label.FontSize) = (text, largestSize);
        var room = ((RectTransform)label.transform).Rect.Width;
        if (label.PreferredWidth > room) label.FontSize = largestSize * room / label.PreferredWidth;
    }
}
