namespace Engine;

/// <summary>
/// Reads the short notation for rectangles in content files: <c>[x, y, width, height]</c> relative to the parent's centre, <c>"Fill"</c>,
/// or an object with an alignment.
/// </summary>
static class RectNotation
{
    public static void Apply(RectTransform rect, ContentNode node, Action<string, ContentNode> setField)
    {
        if (node.Kind == NodeKind.List)
        {
            var numbers = node.AsNumbers(4, 4);
            (rect.AnchoredPosition, rect.SizeDelta) = (new(numbers[0], numbers[1]), new(numbers[2], numbers[3]));
        }
        else if (node.Kind == NodeKind.Text)
        {
            if (node.AsText() != "Fill")
                throw node.Wrong($"A rectangle is written [x, y, width, height], \"Fill\" or as a record, not {node}.");
            rect.Fill();
        }
        else
        {
            // Set the alignment first, because distances are relative to it.
            if (node.Member("at") is { } at) Anchor(rect, at.AsEnum<Alignment>());
            foreach (var (name, value) in node.Members)
                if (name is "position") rect.AnchoredPosition = Pair(value);
                else if (name is "size") rect.SizeDelta = Pair(value);
                else if (name is not ("at" or "margin" or "across" or "down")) setField(name, value);
            if ((node.Member("across") ?? node.Member("margin")) is { } across) Stretch(rect, 0, across);
            if ((node.Member("down") ?? node.Member("margin")) is { } down) Stretch(rect, 1, down);
        }
    }

    /// <summary>Anchors a point of the rectangle to the corresponding point of its parent.</summary>
    static void Anchor(RectTransform rect, Alignment at)
    {
        rect.Pivot = new(at.X(), 1 - at.Down());
        rect.SetAnchors(rect.Pivot, rect.Pivot);
    }

    /// <summary>Keeps a distance from both ends of the parent. The margins are a single number, or one for each end.</summary>
    static void Stretch(RectTransform rect, int axis, ContentNode margins)
    {
        var (before, after) = margins.Kind == NodeKind.Number ? (margins.AsFloat(), margins.AsFloat()) : (Pair(margins).X, Pair(margins).Y);
        if (axis == 1) (before, after) = (after, before); // vertical margins are written from the top
        var (anchorMin, anchorMax, min, max) = (rect.AnchorMin, rect.AnchorMax, rect.OffsetMin, rect.OffsetMax);
        (anchorMin[axis], anchorMax[axis], min[axis], max[axis]) = (0, 1, before, -after);
        rect.SetAnchors(anchorMin, anchorMax);
        rect.SetOffsets(min, max);
    }

    static Vector2 Pair(ContentNode node) => node.AsNumbers(2, 2) is var numbers ? new(numbers[0], numbers[1]) : default;
}
