using System.Globalization;

namespace Engine;

/// <summary>
/// Plays the game by itself: a text with one command a line, carried out one after another. It serves both hosts.
/// <code>
/// wait 0.5              seconds; "wait 3 frames"
/// press 2150 1344       left button at a screen point, or on an object by its name: press PlayButton
/// move 2150 1800 0.3    with the button as it is, over so many seconds
/// release
/// click PlayButton      press, then release a frame later; "right" before a place means the right button
/// down Space / up Space / tap Escape
/// type Some words
/// wheel -2
/// focus off / focus on
/// screenshot menu.png
/// draw on / draw off    draws every frame, not only those with a screenshot
/// quit
/// </code>
/// Empty lines and what follows a # are skipped.
/// </summary>
public sealed class PlayScript
{
    static readonly Dictionary<string, Action<string[]>> ownCommands = new(StringComparer.Ordinal);
    static readonly List<PlayScript> playing = [];

    readonly List<(int Line, string[] Words)> steps = [];
    int next;
    float wait;
    int waitFrames;
    Vector2 moveFrom, moveTo;
    float moveTime, moveLength;

    static PlayScript()
    {
        Statics.OnReset(playing.Clear);
        Loop.Add(Phase.Input, static () =>
        {
            for (var i = 0; i < playing.Count; i++)
                if (!playing[i].Advance()) playing.RemoveAt(i--);
        }, order: -100);
    }

    PlayScript(string text)
    {
        var lines = text.Split('\n');
        for (var i = 0; i < lines.Length; i++)
        {
            var comment = lines[i].IndexOf('#');
            var words = (comment < 0 ? lines[i] : lines[i][..comment]).Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
            if (words.Length > 0) steps.Add((i + 1, words));
        }
    }

    public bool IsOver => next >= steps.Count && wait <= 0 && waitFrames <= 0 && moveLength <= 0;

    /// <summary>Makes a command known; it gets the words after its name.</summary>
    public static void AddCommand(string name, Action<string[]> action) => ownCommands[name] = action;

    public static PlayScript Read(string path) => Parse(File.ReadAllText(path));
    public static PlayScript Parse(string text) => new(text);

    /// <summary>Plays it from the next frame's input on.</summary>
    public void Start() => playing.Add(this);

    bool Advance()
    {
        if (waitFrames > 0 && --waitFrames > 0) return true;
        if (wait > 0 && (wait -= Clock.RealDelta) > 0) return true;
        if (moveLength > 0)
        {
            moveTime += Clock.RealDelta;
            Devices.Move(Vector2.Lerp(moveFrom, moveTo, Math.Min(1, moveTime / moveLength)));
            if (moveTime < moveLength) return true;
            moveLength = 0;
        }
        while (next < steps.Count)
        {
            var (line, words) = steps[next++];
            try { Do(words); }
            catch (Exception error) { Log.Error($"Line {line} of the play script, '{string.Join(' ', words)}': {error.Message}"); }
            if (wait > 0 || waitFrames > 0 || moveLength > 0) return true;
        }
        return false;
    }

    void Do(string[] words)
    {
        switch (words[0])
        {
            case "wait":
                if (words is [_, var frames, "frames" or "frame"]) waitFrames = int.Parse(frames, CultureInfo.InvariantCulture);
                else wait = Number(words[1]);
                break;
            case "press": Press(words.AsSpan(1), down: true); break;
            case "release": Devices.Set(words.Contains("right") ? MouseButton.Right : MouseButton.Left, false); break;
            case "click":
                Press(words.AsSpan(1), down: true);
                Devices.Set(words.Contains("right") ? MouseButton.Right : MouseButton.Left, false);
                waitFrames = 2;
                break;
            case "move":
                var timed = words.Length > 2 && float.TryParse(words[^1], CultureInfo.InvariantCulture, out moveLength)
                    && (words.Length == 4 || !float.TryParse(words[1], CultureInfo.InvariantCulture, out _));
                if (!timed) moveLength = 0;
                moveTo = Place(words.AsSpan(1, words.Length - (timed ? 2 : 1)));
                (moveFrom, moveTime) = (Devices.LastPlace, 0);
                if (!timed) Devices.Move(moveTo);
                break;
            case "down": Devices.Set(Enum.Parse<Key>(words[1]), true); break;
            case "up": Devices.Set(Enum.Parse<Key>(words[1]), false); break;
            case "tap":
                Devices.Set(Enum.Parse<Key>(words[1]), true);
                Devices.Set(Enum.Parse<Key>(words[1]), false);
                waitFrames = 2;
                break;
            case "type":
                foreach (var rune in string.Join(' ', words[1..]).EnumerateRunes()) Devices.Type(rune.Value);
                break;
            case "wheel": Devices.Turn(Number(words[1])); break;
            case "focus": App.SetFocus(words[1] == "on"); break;
            case "quit": App.Quit(); break;
            default:
                if (!ownCommands.TryGetValue(words[0], out var own)) throw new FormatException("there is no such command");
                own(words[1..]);
                waitFrames = 1; // a screenshot shows this frame, not what the next command makes of it
                break;
        }
    }

    static void Press(ReadOnlySpan<string> place, bool down)
    {
        var button = MouseButton.Left;
        if (place is ["right", ..])
        {
            button = MouseButton.Right;
            place = place[1..];
        }
        if (place.Length > 0) Devices.Move(Place(place));
        Devices.Set(button, down);
    }

    static Vector2 Place(ReadOnlySpan<string> words)
    {
        if (words is [var x, var y] && float.TryParse(x, CultureInfo.InvariantCulture, out _)) return new(Number(x), Number(y));
        var name = string.Join(' ', words!);
        foreach (var transform in Objects.FindAll<Transform>())
            if (transform.sceneObject.name == name) return CenterOnScreen(transform);
        throw new FormatException($"no active object is called {name}");
    }

    static Vector2 CenterOnScreen(Transform transform)
    {
        if (transform is RectTransform rect && Canvas.Above(rect) is { IsInWorld: false }) return rect.TransformPoint(rect.Rect.Center.XYZ()).XY();
        return Objects.FindFirst<Camera>() is { } camera && ScreenPoints.TryFromWorld(transform.Position, camera, out var point) ? point : transform.Position.XY();
    }

    static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
