namespace Engine.Tests;

/// <summary>A menu with all widgets and tweens of the engine, for trying them out.</summary>
sealed class Gallery
{
    static readonly Color ink = Color.Parse("#241a2e"), night = Color.Parse("#2a2148");

    public readonly Canvas Canvas;
    public readonly List<string> Heard = [];
    public readonly RectTransform Hole;
    /// <summary>The names of the tweens that have ended.</summary>
    public readonly List<string> Arrived = [];

    public Gallery()
    {
        var art = PictureTests.ArtFolder();
        Content.Load(Directory.EnumerateFiles(art, "*.svg", SearchOption.AllDirectories)
            .Select(path => new ContentFile("art/" + Path.GetRelativePath(art, path).Replace('\\', '/'), path)));
        Canvas = Ui.Canvas();
        var back = Picture(Canvas.transform, "Back", null, 0, 0, 0, 0);
        back.Rect.Fill();
        back.Color = night;
        var frame = Ui.Rect(Canvas.transform, "Frame", 0, 0, 1242, Screen.Height);

        Plate(frame, "Coins", "Coin", -376, 1238, "12,480");
        Plate(frame, "Gems", "Ruby", 376, 1238, "36");
        var grey = frame.Find("Gems/Ruby")!.sceneObject.AddComponent<WidgetEffect>();
        (grey.Tone, grey.Edge) = (WidgetTone.Grey, WidgetEdge.Shiny);
        Text(Sliced(frame, "Title", "Banner", 0, 1090, 900, 184), "GALLERY", 0, 6, 800, 120, 84, outline: 7);

        Card(frame, -290, 670, "DefaultBomb", "Blast bomb", 0.68f, "240", true);
        Card(frame, 290, 670, "Copper", "Cargo", 0.08f, "900", false);

        Switches(frame);
        List(frame);
        Texts(frame);
        Fills(frame);
        Moves(frame);

        // A soft hole in a dark overlay, as around something that the player should press.
        Hole = Ui.Rect(frame, "Hole", -290, 560, 420, 420);
        var darkness = Ui.Rect(Canvas.transform, "Darkness", 0, 0, 0, 0).Fill();
        var mask = darkness.sceneObject.AddComponent<Mask>();
        (mask.Kind, mask.Area, mask.Sprite) = (MaskKind.Hole, Hole, Sprite("Glow"));
        var veil = Picture(darkness, "Veil", null, 0, 0, 0, 0);
        veil.Rect.Fill();
        veil.Color = Color.Black.WithAlpha(0.7f);
        veil.TakesPresses = false;
        darkness.sceneObject.SetActive(false);
        Darkness = darkness.sceneObject;
    }

    public SceneObject Darkness { get; }

    static Sprite Sprite(string name) => Assets.Find<Sprite>(name) ?? throw new InvalidOperationException($"There is no picture {name}.");

    static Image Picture(Transform parent, string name, string? sprite, float x, float y, float width, float height)
    {
        var image = Ui.Add<Image>(parent, name, x, y, width, height);
        if (sprite is null) return image;
        image.Sprite = Sprite(sprite);
        if (width == 0) image.SetNativeSize();
        return image;
    }

    static RectTransform Sliced(Transform parent, string name, string sprite, float x, float y, float width, float height)
    {
        var image = Picture(parent, name, sprite, x, y, width, height);
        image.Kind = ImageKind.Sliced;
        return image.Rect;
    }

    static Label Text(Transform parent, string text, float x, float y, float width, float height, float size, Color? color = null,
        float outline = 0)
    {
        var label = Ui.Add<Label>(parent, text, x, y, width, height);
        (label.Text, label.FontSize, label.Color, label.Outline) = (text, size, color ?? Color.White, outline);
        return label;
    }

    static void Plate(Transform frame, string name, string icon, float x, float y, string text)
    {
        var plate = Sliced(frame, name, "Plate", x, y, 392, 108);
        Picture(plate, icon, icon, -142, 0, 80, 80).KeepsAspect = true;
        Text(plate, text, 30, 0, 220, 80, 50).Alignment = Alignment.Left;
    }

    void Card(Transform frame, float x, float y, string picture, string title, float share, string price, bool affordable)
    {
        var card = Picture(frame, title + " card", "Card", x, y, 0, 0).Rect;
        Picture(card, picture, picture, 0, 150, 230, 250).KeepsAspect = true;
        Text(card, title, 0, -42, 480, 60, 46, ink);
        Bar(card, "Level", "BarBack", "BarFillGreen", 0, -104, 440, share);

        var button = Sliced(card, "Buy " + title, "ButtonMain", 0, -204, 450, 124).sceneObject.AddComponent<Button>();
        button.DisabledSprite = Sprite("ButtonOff");
        button.IsInteractable = affordable;
        button.Clicked += () => Heard.Add("bought " + title);
        Picture(button.transform, "Coin", "Coin", -110, 8, 60, 60);
        Text(button.transform, price, 20, 8, 200, 80, 54, outline: 6);
    }

    static void Bar(Transform parent, string name, string back, string filling, float x, float y, float width, float share)
    {
        var bar = Sliced(parent, name, back, x, y, width, 36);
        var progress = bar.sceneObject.AddComponent<Progress>();
        progress.Filling = Sliced(bar, "Filling", filling, 0, 0, 0, 0).Fill();
        progress.Value = share;
    }

    void Switches(Transform frame)
    {
        var panel = Sliced(frame, "Settings", "Panel", 0, 90, 1120, 480);
        Text(panel, "Sound", -340, 130, 300, 70, 50, ink).Alignment = Alignment.Left;
        var toggle = Picture(panel, "Sound switch", "ToggleOff", -130, 130, 0, 0).sceneObject.AddComponent<Toggle>();
        toggle.Sprites = (Sprite("ToggleOn"), Sprite("ToggleOff"));
        toggle.Knob = Picture(toggle.transform, "Knob", "Knob", 0, 4, 0, 0).Rect;
        toggle.Changed += on => Heard.Add("sound " + on);

        var bar = Sliced(panel, "Volume", "SliderBack", 270, 130, 460, 56);
        var slider = bar.sceneObject.AddComponent<Slider>();
        slider.Parts = (Sliced(bar, "Filling", "SliderFill", 0, 0, 0, 0).Fill(), Picture(bar, "Knob", "Knob", 0, 0, 0, 0).Rect);
        slider.Value = 0.4f;
        slider.Changed += value => Heard.Add($"volume {value:0.0}");

        var field = Sliced(panel, "Name", "SliderBack", -170, -20, 700, 110).sceneObject.AddComponent<TextField>();
        var placeholder = Text(field.transform, "Your name", 0, 0, 620, 80, 46, ink.WithAlpha(0.5f));
        placeholder.Alignment = Alignment.Left;
        field.Placeholder = placeholder.sceneObject;
        field.Label = Text(field.transform, "", 0, 0, 620, 80, 46, ink);
        field.Label.Alignment = Alignment.Left;
        field.EditEnded += text => Heard.Add("name " + text);

        var green = Sliced(panel, "Green", "ButtonGreen", 360, -20, 260, 124).sceneObject.AddComponent<Button>();
        Text(green.transform, "OK", 0, 8, 200, 80, 54, outline: 6);
        green.Clicked += () => Heard.Add("ok");

        var row = Ui.Add<HorizontalLayout>(panel, "Icons", 0, -150, 1000, 90);
        row.ExpandsWidth = true;
        row.Alignment = Alignment.Center;
        foreach (var icon in new[] { "IconHome", "IconStar", "IconLock", "IconMusic", "IconSettings", "IconVibration", "IconWarning",
            "IconCheck" })
            Picture(row.transform, icon, icon, 0, 0, 84, 84);
    }

    void List(Transform frame)
    {
        var view = Sliced(frame, "List", "Dialog", -290, -480, 540, 600);
        Text(view, "Missions", 0, 238, 480, 60, 46);
        var inside = Ui.Rect(view, "View", 0, 0, 0, 0).Fill();
        inside.SetOffsets(new(30, 30), new(-30, -116));
        inside.sceneObject.AddComponent<Image>().Alpha = 0;
        inside.sceneObject.AddComponent<Mask>();
        var list = inside.sceneObject.AddComponent<ScrollList>();
        var content = Ui.Add<VerticalLayout>(inside, "Content", 0, 0, 480, 0);
        (content.Spacing, content.Alignment, content.Padding) = (14, Alignment.Upper, new(8));
        content.sceneObject.AddComponent<ContentFit>().Set(width: false, height: true);
        for (var i = 1; i <= 12; i++)
        {
            var number = i;
            var row = Sliced(content.transform, "Row " + i, "ButtonNight", 0, 0, 450, 124).sceneObject.AddComponent<Button>();
            Text(row.transform, "Mission " + i, 0, 8, 400, 80, 46);
            row.Clicked += () => Heard.Add("row " + number);
        }
        list.Content = (RectTransform)content.transform;
        list.VerticalPosition = 1;
    }

    static void Texts(Transform frame)
    {
        var panel = Sliced(frame, "Texts", "Panel", 290, -480, 540, 600);
        Text(panel, "Size <size=60%>small</size> <color=#ff5a3d>red</color> <i>slanted</i> <alpha=#60>faint", 0, 205, 460, 130, 44, ink);
        var y = 110f;
        foreach (var weight in Enum.GetValues<FontWeight>())
        {
            var line = Text(panel, weight + " AVATAR 0123", 0, y, 460, 44, 34, ink);
            (line.Weight, line.FontStyle, line.Alignment) = (weight, FontStyle.Normal, Alignment.Left);
            y -= 46;
        }
        Text(panel, "+15", -160, -242, 200, 60, 56, Color.Parse("#ffcf3f"), 7);
        var tilted = Text(panel, "Tilted!", 120, -236, 240, 60, 56, outline: 7);
        tilted.Rect.Angle = 8;
    }

    static void Fills(Transform frame)
    {
        var x = -480f;
        foreach (var (direction, amount, reversed) in new[]
            { (FillDirection.Radial, 0.7f, false), (FillDirection.Radial, 0.3f, true), (FillDirection.Horizontal, 0.5f, false),
                (FillDirection.Vertical, 0.6f, true) })
        {
            var image = Picture(frame, "Fill", "FireButton", x, -960, 200, 208);
            (image.Fill, image.FillAmount, image.IsFillReversed) = (direction, amount, reversed);
            x += 215;
        }
        // The unit behind a round mask.
        var window = Picture(frame, "Window", "Badge", 400, -960, 220, 220);
        window.sceneObject.AddComponent<Mask>().Kind = MaskKind.Shape;
        Picture(window.transform, "Rock", "Rock", 0, 0, 400, 400).Kind = ImageKind.Tiled;
        Picture(window.transform, "Unit", "Unit", 30, -30, 220, 240).KeepsAspect = true;

        // A star cut out of the plate behind it.
        var star = Picture(frame, "Star", "IconStar", -540, 1090, 100, 100);
        star.Material.SetFloat("_StencilOp", 2);
        var plate = Sliced(frame, "Cut plate", "ButtonGreen", -540, 1090, 140, 140).sceneObject.GetComponent<Image>()!;
        plate.Material.SetFloat("_StencilComp", 3);
    }

    /// <summary>A row of small objects, each moved by a different tween for a second.</summary>
    void Moves(Transform frame)
    {
        var x = -550f;
        Move("move", "Unit", at => at.Rect.MoveAnchoredYTo(-1160, 1).Eased(Ease.OutBack));
        Move("jump", "DefaultBomb", at => at.transform.JumpTo(at.transform.Position, 60, 1, jumps: 2));
        Move("grow", "Ruby", at => at.transform.ScaleTo(1.4f, 1));
        Move("turn", "IconStar", at => at.transform.TurnBy(360, 1));
        Move("fade", "Coin", at => at.FadeTo(0.2f, 1));
        Move("tint", "IconHome", at => at.ColorTo(Color.Parse("#5fe3d6"), 1));
        Move("punch", "IconLock", at => at.transform.PunchScale(new(0.5f), 1));
        Move("shake", "IconWarning", at => at.transform.ShakePosition(new(20, 20, 0), 1));
        Move("fill", "IconArrowUp", at =>
        {
            (at.Fill, at.FillAmount) = (FillDirection.Vertical, 0);
            return at.FillTo(1, 1);
        });
        Move("both", "IconCheck", at => Tweens.Sequence().Append(at.transform.ScaleTo(0.5f, 0.5f)).Append(at.transform.ScaleTo(1, 0.5f))
            .Join(at.transform.TurnBy(-360, 0.5f)));

        void Move(string name, string sprite, Func<Image, Tween> begin)
        {
            var picture = Picture(frame, sprite + " " + name, sprite, x, -1190, 90, 90);
            picture.KeepsAspect = true;
            Text(frame, name, x, -1290, 120, 44, 36);
            begin(picture).Then(() => Arrived.Add(name));
            x += 122;
        }
    }
}
