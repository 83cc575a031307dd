namespace Engine.Tests;

/// <summary>Shortcuts for building canvases in tests.</summary>
static class Ui
{
    public static Canvas Canvas(string name = "Canvas")
    {
        var canvas = new SceneObject(name).AddComponent<Canvas>();
        return canvas;
    }

    /// <summary>Creates a rectangle by its centre, relative to the centre of its parent.</summary>
    public static RectTransform Rect(Transform parent, string name, float x, float y, float width, float height)
    {
        var rect = new SceneObject(name, parent).AddComponent<RectTransform>();
        rect.SizeDelta = new(width, height);
        rect.AnchoredPosition = new(x, y);
        return rect;
    }

    public static T Add<T>(Transform parent, string name, float x, float y, float width, float height) where T : Component =>
        Rect(parent, name, x, y, width, height).sceneObject.AddComponent<T>();

    public static Button Button(Transform parent, string name, float x, float y, float width = 300, float height = 120)
    {
        var image = Add<Image>(parent, name, x, y, width, height);
        return image.sceneObject.AddComponent<Button>();
    }

    public static void Play(this HeadlessHost game, string script)
    {
        var playing = PlayScript.Parse(script);
        playing.Start();
        Assert.True(game.Until(() => playing.IsOver));
        game.Frames(3);
    }
}
