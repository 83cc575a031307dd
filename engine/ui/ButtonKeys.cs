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

    // In a list, a button that has been scrolled out of view gives way to one that shows.
    static Button? Topmost(Key key)
    {
        (Button? Button, Mask? List) hidden = default;
        var sheets = Canvas.Sheets;
        for (var i = sheets.Count - 1; i >= 0; i--)
        {
            if (sheets[i].IsInWorld) continue;
            var items = sheets[i].Items;
            for (var j = items.Count - 1; j >= 0; j--)
            {
                var item = items[j];
                if (!item.TakesInput || ButtonOf(item.Graphic) is not { } button || !button.HasKey(key)) continue;
                if (hidden.Button is not null && item.Mask != hidden.List) continue;
                if (item.Mask?.LetsThrough(PlaceOf(button).XYZ()) is not false) return button;
                if (hidden.Button is null) hidden = (button, item.Mask);
            }
        }
        return hidden.Button;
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
