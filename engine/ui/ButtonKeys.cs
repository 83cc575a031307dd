namespace Engine;

/// <summary>Decides which button a key presses. A key reaches only what the mouse could reach too.</summary>
static class ButtonKeys
{
    /// <summary>Returns the topmost button with the key, or null if there is none or something else covers it.</summary>
    public static Button? Find(Key key)
    {
        // Alt+Tab and the like belong to the desktop.
        if (Keyboard.IsWriting || Keyboard.IsDown(Key.LeftAlt) || Keyboard.IsDown(Key.RightAlt)) return null;
        return Topmost(key == Key.KeypadEnter ? Key.Enter : key) is { } button && !IsCovered(button) ? button : null;
    }

    /// <summary>The button's middle, or the nearest point on the screen while its panel is still sliding in.</summary>
    public static Vector2 PlaceOf(Button button)
    {
        var rect = (RectTransform)button.transform;
        return Vector2.Clamp(rect.TransformPoint(rect.Rect.Center.XYZ()).XY(), Vector2.One, Screen.Size - Vector2.One);
    }

    static Button? Topmost(Key key)
    {
        var sheets = Canvas.Sheets;
        for (var i = sheets.Count - 1; i >= 0; i--)
        {
            if (sheets[i].IsInWorld) continue;
            var items = sheets[i].Items;
            for (var j = items.Count - 1; j >= 0; j--)
                if (items[j].TakesInput && ButtonOf(items[j].Graphic) is { } button && button.HasKey(key)) return button;
        }
        return null;
    }

    static bool IsCovered(Button button)
    {
        var place = PlaceOf(button).XYZ();
        var sheets = Canvas.Sheets;
        for (var i = sheets.Count - 1; i >= 0; i--)
        {
            if (sheets[i].IsInWorld) continue;
            var items = sheets[i].Items;
            for (var j = items.Count - 1; j >= 0; j--)
            {
                if (ButtonOf(items[j].Graphic) == button) return false;
                if (items[j].TakesPressAt(place)) return true;
            }
        }
        return false;
    }

    static Button? ButtonOf(Graphic graphic) => graphic.GetComponentInParent<Button>() is { IsActiveAndEnabled: true } button ? button : null;
}
