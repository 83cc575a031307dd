namespace Blastrix;

/// <summary>Tells the player why the game cannot continue, and ends it.</summary>
public static class FatalDialog
{
    const int AboveEverything = 10_000;
    const string CannotStart = "CANNOT START";

    static readonly Color _ink = new Color32(0x24, 0x1a, 0x2e), _night = new Color32(0x1d, 0x15, 0x30),
        _paper = new Color32(0xff, 0xf4, 0xdd), _red = new Color32(0xff, 0x5a, 0x3d);

    /// <summary>It closes by itself, so that a second window does not stay open.</summary>
    public static SceneObject ShowAlreadyRunning()
    {
        const float secondsShown = 8;
        var dialog = Show("ALREADY RUNNING",
            "Blastrix is open in another window. Please play there: two games at once would overwrite each other's progress.",
            FromBlueprint);
        StaticUpdater.StartStaticRoutine(QuitLater());
        return dialog;

        static IEnumerator QuitLater()
        {
            yield return Wait.RealSeconds(secondsShown);
            App.Quit();
        }
    }

    public static SceneObject ShowSaveTooNew() =>
        Show("NEWER SAVE",
            "Your game was saved by a later version of Blastrix. Please update this one to play on.\nThe save has been left as it is.",
            FromBlueprint);

    public static SceneObject ShowCannotSave(string folder) =>
        Show("CANNOT SAVE",
            $"Blastrix cannot write to its save folder, so all progress would be lost. Please check it and start again:\n{EndOf(folder)}",
            FromBlueprint);

    public static SceneObject ShowStartFailed(string error) =>
        Show(CannotStart, $"Something went wrong while the game was loading.\n{Shortened(error)}", FromBlueprint);

    public static SceneObject ShowBrokenContent(string error) =>
        Show(CannotStart, $"The game's files are damaged or incomplete. Please install it again.\n{Shortened(error)}", BuildPlain);

    static string EndOf(string path)
    {
        const int longest = 45;
        return path.Length > longest ? "…" + path[^longest..] : path;
    }

    static string Shortened(string error)
    {
        const int longest = 130;
        var line = error.Split('\n')[0];
        return line.Length > longest ? line[..longest] + "…" : line;
    }

    static SceneObject Show(string title, string text, Func<Transform, string, string, Button> build)
    {
        var canvas = new SceneObject(nameof(FatalDialog)).AddComponent<Canvas>();
        canvas.Order = AboveEverything;
        Scenes.Keep(canvas.sceneObject);

        var quit = build(canvas.transform, title, text);
        quit.GetComponentInChildren<Label>()!.Text = "Quit";
        quit.Clicked += App.Quit;
        return canvas.sceneObject;
    }

    static Button FromBlueprint(Transform canvas, string title, string text)
    {
        var dialog = Objects.Clone(Assets.Find<SceneObject>("MessageDialog")!, canvas).transform;
        dialog.Find("Dialog/Title/Text")!.GetComponent<Label>()!.Text = title;
        dialog.Find("Dialog/Sheet/Text")!.GetComponent<Label>()!.Text = text;
        return dialog.GetComponentInChildren<Button>()!;
    }

    /// <summary>Uses no assets, because with broken content even the loaded ones may be incomplete.</summary>
    static Button BuildPlain(Transform canvas, string title, string text)
    {
        Box(canvas, "Backdrop", 0, Vector2.Zero, _night).Rect.Fill();
        var card = Box(canvas, "Card", 0, new(2300, 1100), _paper).transform;
        Text(card, "Title", 370, new(2100, 180), title, 112, _ink);
        Text(card, "Text", 40, new(2000, 400), text, 60, _ink);

        var quit = Box(card, "Okay", -350, new(720, 190), _red);
        Text(quit.transform, "Text", 0, new(720, 190), "", 84, Color.White).Outline = 8;
        var button = quit.sceneObject.AddComponent<Button>();
        (button.Key, button.OtherKey) = (Key.Enter, Key.Escape);
        return button;
    }

    static Image Box(Transform parent, string name, float y, Vector2 size, Color color)
    {
        var image = Place(parent, name, y, size).AddComponent<Image>();
        image.Color = color;
        return image;
    }

    static Label Text(Transform parent, string name, float y, Vector2 size, string text, float fontSize, Color color)
    {
        var label = Place(parent, name, y, size).AddComponent<Label>();
        (label.HasTags, label.Text, label.FontSize, label.Color) = (false, text, fontSize, color);
        return label;
    }

    static SceneObject Place(Transform parent, string name, float y, Vector2 size)
    {
        var rect = new SceneObject(name, parent).AddComponent<RectTransform>();
        (rect.SizeDelta, rect.AnchoredPosition) = (size, new(0, y));
        return rect.sceneObject;
    }
}
