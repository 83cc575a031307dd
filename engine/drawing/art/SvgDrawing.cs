using SkiaSharp;

namespace Engine;

/// <summary>
/// Draws an SVG file. Supports the features that the game's pictures use: shapes and groups, <c>use</c>, gradients, patterns, clip paths
/// and masks, and colours in the formats #rgb, #rrggbb and #rrggbbaa. Throws for anything else, so that no picture is drawn incorrectly
/// without an error.
/// </summary>
sealed class SvgDrawing
{
    const int DeepestNesting = 200;

    /// <summary>The properties that child elements inherit.</summary>
    readonly record struct Style(
        string Fill, string Stroke, float FillOpacity, float StrokeOpacity, float Width, SKStrokeCap Cap, SKStrokeJoin Join, string Dashes,
        SKPathFillType Rule)
    {
        public static readonly Style Initial =
            new("#000", "none", 1, 1, 1, SKStrokeCap.Butt, SKStrokeJoin.Miter, "none", SKPathFillType.Winding);

        public Style Of(SvgElement element) => new(
            element["fill"] ?? Fill,
            element["stroke"] ?? Stroke,
            element.Number("fill-opacity", FillOpacity),
            element.Number("stroke-opacity", StrokeOpacity),
            element.Number("stroke-width", Width),
            element["stroke-linecap"] is { } cap ? Enum.Parse<SKStrokeCap>(cap, ignoreCase: true) : Cap,
            element["stroke-linejoin"] is { } join ? Enum.Parse<SKStrokeJoin>(join, ignoreCase: true) : Join,
            element["stroke-dasharray"] ?? Dashes,
            element["fill-rule"] is { } rule ? rule == "evenodd" ? SKPathFillType.EvenOdd : SKPathFillType.Winding : Rule);
    }

    static readonly HashSet<string> _attributes =
    [
        "id", "xmlns", "viewBox", "width", "height", "x", "y", "x1", "y1", "x2", "y2", "cx", "cy", "r", "rx", "ry", "d", "href",
        "transform",
        "fill", "fill-opacity", "fill-rule", "opacity", "clip-path", "mask", "maskUnits", "patternUnits", "gradientUnits", "offset",
        "stop-color", "stop-opacity", "stroke", "stroke-opacity", "stroke-width", "stroke-linecap", "stroke-linejoin", "stroke-dasharray",
    ];

    readonly SvgElement _root;
    readonly Dictionary<string, SvgElement> _named = [];

    SvgDrawing(SvgElement root)
    {
        _root = root;
        Learn(root);

        void Learn(SvgElement element)
        {
            if (element.Attributes.FirstOrDefault(
                name => !_attributes.Contains(name) && !name.StartsWith("data-", StringComparison.Ordinal)) is { } unknown)
                throw new InvalidDataException($"Pictures can't use the attribute '{unknown}' of <{element.Name}>.");
            if (element["id"] is { } id) _named.TryAdd(id, element);
            element.Children.ForEach(Learn);
        }
    }

    /// <summary>Stretches the drawing's view box over the canvas.</summary>
    public static void Draw(ReadOnlySpan<byte> svg, SKCanvas canvas, int width, int height)
    {
        var drawing = new SvgDrawing(SvgElement.Read(svg));
        var box = SvgElement.ToNumbers(drawing._root["viewBox"] ?? throw new InvalidDataException("It has no view box."));
        canvas.Scale(width / box[2], height / box[3]);
        canvas.Translate(-box[0], -box[1]);
        drawing.DrawInside(canvas, drawing._root, Style.Initial.Of(drawing._root));
    }

    void DrawInside(SKCanvas canvas, SvgElement parent, Style style)
    {
        foreach (var element in parent.Children) Draw(canvas, element, style);
    }

    void Draw(SKCanvas canvas, SvgElement element, Style inherited)
    {
        if (element.Name is "defs" or "clipPath" or "mask" or "pattern" or "linearGradient" or "radialGradient") return;

        var style = inherited.Of(element);
        var opacity = element.Number("opacity", 1);
        var before = canvas.Save();
        if (before > DeepestNesting) throw new InvalidDataException($"<{element.Name}> contains itself.");
        canvas.Concat(Transform(element));
        if (element["clip-path"] is { } clip)
        {
            using var shapes = new SKPathBuilder();
            AddShapes(shapes, Target(clip), SKMatrix.Identity);
            using var inside = shapes.Detach();
            canvas.ClipPath(inside, antialias: true);
        }
        var mask = element["mask"] is { } name ? Target(name) : null;
        if (mask is not null) canvas.SaveLayer();

        if (ShapeOf(element) is { } shape)
        {
            using (shape)
            {
                shape.FillType = style.Rule;
                // Fill and stroke must fade together where they overlap.
                if (opacity < 1 && style.Fill != "none" && style.Stroke != "none")
                {
                    SaveLayer(canvas, opacity);
                    opacity = 1;
                }
                if (style.Fill != "none") Paint(canvas, shape, style.Fill, style.FillOpacity * opacity, null);
                if (style.Stroke != "none") Paint(canvas, shape, style.Stroke, style.StrokeOpacity * opacity, style);
            }
        }
        else
        {
            if (opacity < 1) SaveLayer(canvas, opacity);
            switch (element.Name)
            {
                case "g":
                    DrawInside(canvas, element, style);
                    break;
                case "use":
                    canvas.Translate(element.Number("x"), element.Number("y"));
                    Draw(canvas, Target(element["href"]), style);
                    break;
                default:
                    throw new InvalidDataException($"Pictures can't use <{element.Name}>.");
            }
        }

        if (mask is not null) Cover(canvas, mask);
        canvas.RestoreToCount(before);
    }

    static void SaveLayer(SKCanvas canvas, float opacity)
    {
        using var paint = new SKPaint { ColorF = new(0, 0, 0, opacity) };
        canvas.SaveLayer(paint);
    }

    /// <summary>Keeps only the parts of the current layer that are under light parts of a mask.</summary>
    void Cover(SKCanvas canvas, SvgElement mask)
    {
        using var light = SKColorFilter.CreateLumaColor();
        using var paint = new SKPaint { BlendMode = SKBlendMode.DstIn, ColorFilter = light };
        canvas.SaveLayer(paint);
        DrawInside(canvas, mask, Style.Initial.Of(mask));
    }

    /// <param name="line">Null to fill the shape.</param>
    void Paint(SKCanvas canvas, SKPath shape, string colour, float opacity, Style? line)
    {
        using var paint = new SKPaint { IsAntialias = true, ColorF = new(0, 0, 0, opacity) };
        if (line is { } stroke)
        {
            paint.IsStroke = true;
            (paint.StrokeWidth, paint.StrokeCap, paint.StrokeJoin) = (stroke.Width, stroke.Cap, stroke.Join);
            if (stroke.Dashes != "none")
            {
                var lengths = SvgElement.ToNumbers(stroke.Dashes);
                paint.PathEffect = SKPathEffect.CreateDash(lengths.Length % 2 == 0 ? lengths : [.. lengths, .. lengths], 0);
            }
        }
        if (colour.StartsWith("url", StringComparison.Ordinal)) paint.Shader = ShaderOf(Target(colour), shape.Bounds);
        else
        {
            var plain = Colour(colour);
            paint.ColorF = plain.WithAlpha(plain.Alpha * opacity);
        }
        canvas.DrawPath(shape, paint);
        paint.Shader?.Dispose();
        paint.PathEffect?.Dispose();
    }

    SKShader ShaderOf(SvgElement source, SKRect bounds)
    {
        if (source.Name == "pattern") return Pattern(source);
        var stops = source.Children;
        var colours = stops.ConvertAll(stop =>
        {
            var colour = Colour(stop["stop-color"] ?? "#000");
            return colour.WithAlpha(colour.Alpha * stop.Number("stop-opacity", 1));
        }).ToArray();
        var places = stops.ConvertAll(stop => stop.Number("offset")).ToArray();

        // By default, the coordinates are shares of the shape's bounds.
        var place = source["gradientUnits"] == "userSpaceOnUse" ? SKMatrix.Identity
            : SKMatrix.CreateTranslation(bounds.Left, bounds.Top).PreConcat(SKMatrix.CreateScale(bounds.Width, bounds.Height));
        using var space = SKColorSpace.CreateSrgb();
        return source.Name == "linearGradient"
            ? SKShader.CreateLinearGradient(
                new(source.Number("x1"), source.Number("y1")), new(source.Number("x2", 1), source.Number("y2")), colours, space, places,
                SKShaderTileMode.Clamp, place)
            : SKShader.CreateRadialGradient(
                new(source.Number("cx", 0.5f), source.Number("cy", 0.5f)), source.Number("r", 0.5f), colours, space, places,
                SKShaderTileMode.Clamp, place);
    }

    SKShader Pattern(SvgElement source)
    {
        var tile = SKRect.Create(source.Number("width"), source.Number("height"));
        using var recorder = new SKPictureRecorder();
        DrawInside(recorder.BeginRecording(tile), source, Style.Initial.Of(source));
        using var picture = recorder.EndRecording();
        return picture.ToShader(SKShaderTileMode.Repeat, SKShaderTileMode.Repeat, tile);
    }

    /// <summary>Returns null if the element is not a shape.</summary>
    static SKPath? ShapeOf(SvgElement element)
    {
        if (element.Name == "path")
            return SKPath.ParseSvgPathData(element["d"]) ?? throw new InvalidDataException($"The path '{element["d"]}' is faulty.");

        using var shape = new SKPathBuilder();
        switch (element.Name)
        {
            case "rect":
                var rounding = element.Number("rx", element.Number("ry"));
                shape.AddRoundRect(
                    SKRect.Create(element.Number("x"), element.Number("y"), element.Number("width"), element.Number("height")),
                    rounding, element.Number("ry", rounding), SKPathDirection.Clockwise);
                break;
            case "circle":
                shape.AddCircle(element.Number("cx"), element.Number("cy"), element.Number("r"), SKPathDirection.Clockwise);
                break;
            case "ellipse":
                var (x, y, halfWidth, halfHeight) =
                    (element.Number("cx"), element.Number("cy"), element.Number("rx"), element.Number("ry"));
                shape.AddOval(new(x - halfWidth, y - halfHeight, x + halfWidth, y + halfHeight), SKPathDirection.Clockwise);
                break;
            default:
                return null;
        }
        return shape.Detach();
    }

    void AddShapes(SKPathBuilder all, SvgElement element, SKMatrix place)
    {
        place = place.PreConcat(Transform(element));
        if (ShapeOf(element) is { } shape)
        {
            all.AddPath(shape, place, SKPathAddMode.Append);
            shape.Dispose();
        }
        else if (element.Name == "use")
            AddShapes(all, Target(element["href"]), place.PreConcat(SKMatrix.CreateTranslation(element.Number("x"), element.Number("y"))));
        else
            foreach (var child in element.Children) AddShapes(all, child, place);
    }

    /// <param name="reference">In the form #id or url(#id).</param>
    SvgElement Target(string? reference) => _named.GetValueOrDefault(reference?.Replace("url(", "").Trim('#', ')', ' ') ?? "")
        ?? throw new InvalidDataException($"There is no element '{reference}'.");

    static SKMatrix Transform(SvgElement element)
    {
        var matrix = SKMatrix.Identity;
        foreach (var step in (element["transform"] ?? "").Split(')',
            StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            var name = step[..Math.Max(step.IndexOf('('), 0)].TrimEnd();
            matrix = matrix.PreConcat((name, SvgElement.ToNumbers(step[(name.Length + 1)..])) switch
            {
                ("translate", [var x, .. var rest]) => SKMatrix.CreateTranslation(x, rest is [var y] ? y : 0),
                ("scale", [var x, .. var rest]) => SKMatrix.CreateScale(x, rest is [var y] ? y : x),
                ("rotate", [var angle]) => SKMatrix.CreateRotationDegrees(angle),
                ("rotate", [var angle, var x, var y]) => SKMatrix.CreateRotationDegrees(angle, x, y),
                _ => throw new InvalidDataException($"Pictures can't use the transform '{step})'."),
            });
        }
        return matrix;
    }

    static SKColorF Colour(string text) =>
        text is ['#', ..] && text.Length is 4 or 7 or 9 && SKColor.TryParse(text.Length == 9 ? $"#{text[7..]}{text[1..7]}" : text,
            out var colour)
        ? colour
        : throw new InvalidDataException($"'{text}' is no colour; write it as #rrggbb.");
}
