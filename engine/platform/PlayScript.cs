using System.Diagnostics;
using System.Globalization;

namespace Engine;

/// <summary>
/// Plays the game from a script with one command per line, in a window or without one. The commands are listed in tests/tour/README.md, and
/// <see cref="PlayCommandAttribute"/> adds more. If a command fails, an error is logged and the script ends.
/// </summary>
public sealed class PlayScript
{
    const int DeepestInclude = 16;
    /// <summary>In screen units per frame. Faster objects are still moving to their position.</summary>
    const float RestingSpeed = 2;

    readonly record struct Step(string Origin, string[] Words);

    static readonly Dictionary<string, Action<string[]>> _ownCommands = new(StringComparer.Ordinal);
    static readonly List<PlayScript> _playing = [];

    readonly List<Step> _steps = [];
    /// <summary>The source of further commands, if they are typed while the game runs.</summary>
    TextReader? _typed;
    int _next;
    float _wait, _realWait;
    int _waitFrames;
    Vector2 _moveFrom, _moveTo;
    float _moveTime, _moveLength;
    /// <summary>Called once per frame. Returns what it is still waiting for, or null when the step has finished.</summary>
    Func<string?>? _attempt;
    float _timeOut = 15, _attemptedFor;
    long _waitedSince;
    string? _firstSaves;
    FilmRecorder? _film;

    /// <summary>The save folder to use after the restart, when the script continues on another computer.</summary>
    internal string? NextSaves { get; private set; }

    static PlayScript()
    {
        Statics.OnReset(_playing.Clear);
        Loop.Add(Phase.Input, static () =>
        {
            for (var i = 0; i < _playing.Count; i++)
                if (!_playing[i].Advance()) _playing.RemoveAt(i--);
        }, order: -100);
    }

    PlayScript() { }

    /// <summary>Raised after the last command, or after one that failed.</summary>
    public event Action? Ended;

    /// <summary>Saves a screenshot under the given name.</summary>
    public Action<string> TakeScreenshot { get; set; } = Drawing.TakeScreenshot;

    /// <summary>
    /// The real seconds that a command waits at least before it fails. Without drawing, the game's own seconds pass much faster than a busy
    /// machine can answer a call to a server.
    /// </summary>
    public float RealPatience { get; set; }

    /// <summary>The folder for films whose name is not a full path.</summary>
    public string FilmFolder { get; set; } = "";

    public bool IsOver => _next >= _steps.Count && _typed is null && !IsWaiting;
    public bool HasFailed { get; private set; }

    bool IsWaiting => _wait > 0 || _realWait > 0 || _waitFrames > 0 || _moveLength > 0 || _attempt is not null;

    /// <summary>Adds a command that needs a test's local state. It is called with the words after its name.</summary>
    public static void AddCommand(string name, Action<string[]> action) => _ownCommands[name] = action;

    public static PlayScript Read(string path) => new PlayScript().Add(File.ReadAllText(path), path, 0);
    public static PlayScript Parse(string text) => new PlayScript().Add(text, null, 0);

    /// <summary>Reads the commands from someone who watches the game. The game is paused until the next command arrives.</summary>
    public static PlayScript Follow(TextReader typed) => new() { _typed = typed };

    /// <summary>Starts with the next frame's input.</summary>
    public void Start() => _playing.Add(this);

    PlayScript Add(string text, string? path, int depth)
    {
        foreach (var (index, line) in text.Split('\n').Index())
        {
            var words = line.Split('#')[0].Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
            var origin = $"Line {index + 1} of {Path.GetFileName(path) ?? "the play script"}";
            if (words is ["include", var name])
            {
                if (depth == DeepestInclude) throw new FormatException($"{origin}: {name} ends up including itself.");
                var files = Included(Path.GetFullPath(Path.Combine(Path.GetDirectoryName(path) ?? "", name)));
                if (files.Length == 0) throw new FormatException($"{origin}: There is no script {name}.");
                foreach (var file in files.Order(StringComparer.Ordinal)) Add(File.ReadAllText(file), file, depth + 1);
            }
            else if (words.Length > 0) _steps.Add(new(origin, words));
        }
        return this;
    }

    static string[] Included(string path)
    {
        if (!path.Contains('*')) return File.Exists(path) ? [path] : [];
        var folder = Path.GetDirectoryName(path)!;
        return Directory.Exists(folder) ? Directory.GetFiles(folder, Path.GetFileName(path)) : [];
    }

    /// <summary>Runs one frame. Returns false when the script has ended.</summary>
    bool Advance()
    {
        try
        {
            KeepWaiting();
            while (!IsWaiting && HasNext()) Do(_steps[_next++].Words);
        }
        catch (Exception error)
        {
            var (origin, words) = _steps[_next - 1];
            Log.Error($"{origin}, '{string.Join(' ', words)}': {(error is FormatException or TimeoutException ? error.Message : error)}");
            (HasFailed, _next, _attempt) = (true, _steps.Count, null);
        }
        if (!IsOver)
        {
            _film?.TakePicture();
            return true;
        }
        EndFilm();
        Ended?.Invoke();
        return false;
    }

    bool HasNext()
    {
        while (_next >= _steps.Count && _typed is not null)
            if (_typed.ReadLine() is { } line) AddTyped(line);
            else _typed = null;
        return _next < _steps.Count;
    }

    void AddTyped(string line)
    {
        try { Add(line, null, 0); }
        catch (FormatException error)
        {
            Log.Error(error.Message);
            HasFailed = true;
            _steps.RemoveRange(_next, _steps.Count - _next); // the commands before a faulty line of an included script
        }
    }

    void KeepWaiting()
    {
        if (_waitFrames > 0) _waitFrames--;
        else if (_wait > 0) _wait -= Clock.RealDelta;
        else if (_realWait > 0) _realWait = Stopwatch.GetElapsedTime(_waitedSince).TotalSeconds < _realWait ? _realWait : 0;
        else if (_moveLength > 0)
        {
            _moveTime += Clock.RealDelta;
            Devices.Move(Vector2.Lerp(_moveFrom, _moveTo, Math.Min(1, _moveTime / _moveLength)));
            if (_moveTime >= _moveLength) _moveLength = 0;
        }
        else if (_attempt is not null)
        {
            if (_attempt() is not { } obstacle) _attempt = null;
            else if ((_attemptedFor += Clock.RealDelta) > _timeOut && Stopwatch.GetElapsedTime(_waitedSince).TotalSeconds > RealPatience)
                throw new TimeoutException($"after {_timeOut} seconds, {obstacle}.");
        }
    }

    void Do(string[] words)
    {
        switch (words)
        {
            case ["wait", var frames, "frames" or "frame"]: _waitFrames = (int)Number(frames); break;
            case ["wait", var seconds, "real", "seconds"]: (_realWait, _waitedSince) = (Number(seconds), Stopwatch.GetTimestamp()); break;
            case ["wait", var seconds]: _wait = Number(seconds); break;
            case ["timeout", var seconds]: _timeOut = Number(seconds); break;
            case ["until", "gone", _, ..]: Attempt(() => OnScreen.FindShowing(Rest(2)).Any() ? "it still shows" : null); break;
            case ["until", _, ..]: Attempt(() => OnScreen.FindShowing(Rest(1)).Any() ? null : "it does not show"); break;
            case ["push", _, ..]: Push(Rest(1)); break;
            case ["press", .. var place]: Press(place); break;
            case ["release", .. var button]: Devices.Set(ButtonOf(button), false); break;
            case ["click", .. var place]:
                Press(place);
                Release(ButtonOf(place));
                break;
            case ["move", _, ..]: Move(words[1..]); break;
            case ["down", var key]: Devices.Set(KeyOf(key), true); break;
            case ["up", var key]: Devices.Set(KeyOf(key), false); break;
            case ["tap", var key]:
                Devices.Set(KeyOf(key), true);
                Devices.Set(KeyOf(key), false);
                _waitFrames = 2;
                break;
            case ["type", ..]:
                foreach (var rune in Rest(1).EnumerateRunes()) Devices.Type(rune.Value);
                break;
            case ["wheel", var notches]: Devices.Turn(Number(notches)); break;
            case ["focus", "on" or "off"]: App.SetFocus(words[1] == "on"); break;
            case ["draw", "on" or "off"]: Drawing.OnlyForScreenshots = words[1] == "off"; break;
            case ["later", var hours, "hours" or "hour"]: Simulation.SetDate(Clock.WallClock().AddHours(Number(hours))); break;
            case ["screenshot", _, ..]:
                TakeScreenshot(Rest(1));
                _waitFrames = 1; // the screenshot must show this frame, before the next command changes it
                break;
            case ["record", var name, ..]:
                EndFilm();
                _film = new(Path.Combine(FilmFolder, name), words.Length > 2 ? (int)Number(words[2]) : 60);
                break;
            case ["cut"]: EndFilm(); break;
            case ["quit"]:
                App.Quit();
                _typed = null; // do not wait for another command first
                break;
            case ["restart"]: App.Restart(); break;
            case ["computer", var name]:
                _firstSaves ??= Folders.Persistent;
                NextSaves = name == "first" ? _firstSaves : Path.Combine(_firstSaves, name);
                Directory.CreateDirectory(NextSaves);
                App.Restart();
                _waitFrames = 1; // the following commands are for the other computer
                break;
            case ["network", "on" or "off"]: Device.IsOffline = words[1] == "off"; break;
            case [var name, .. var arguments] when _ownCommands.TryGetValue(name, out var own):
                own(arguments);
                _waitFrames = 1;
                break;
            default:
                var command = PlayCommands.Bind(words[0], words[1..]);
                if (command()) _waitFrames = 1;
                else Attempt(() => command() ? null : "it is still waiting");
                break;
        }

        string Rest(int from) => string.Join(' ', words[from..]);
    }

    void EndFilm()
    {
        _film?.Dispose();
        _film = null;
    }

    void Attempt(Func<string?> step) => (_attempt, _attemptedFor, _waitedSince) = (step, 0, Stopwatch.GetTimestamp());

    /// <summary>Clicks an object as soon as it is visible, enabled, not covered and no longer moving.</summary>
    void Push(string name)
    {
        Vector2? before = null;
        Attempt(() =>
        {
            var obstacle = "it does not show";
            foreach (var target in OnScreen.FindShowing(name))
            {
                if (OnScreen.ObstacleToPressing(target) is { } reason)
                {
                    obstacle = reason;
                    continue;
                }
                var place = OnScreen.CenterOf(target);
                var isResting = before is { } last && Vector2.Distance(last, place) < RestingSpeed;
                before = place;
                if (!isResting) return "it keeps moving";
                Devices.Move(place);
                Devices.Set(MouseButton.Left, true);
                Release(MouseButton.Left);
                return null;
            }
            return obstacle;
        });
    }

    static void Press(string[] words)
    {
        var place = words is ["right", .. var rest] ? rest : words;
        if (place.Length > 0) Devices.Move(Place(place));
        Devices.Set(ButtonOf(words), true);
    }

    void Release(MouseButton button)
    {
        Devices.Set(button, false);
        _waitFrames = 2;
    }

    void Move(string[] words)
    {
        var isTimed = words.Length > 1 && IsNumber(words[^1]) && (words.Length == 3 || !IsNumber(words[0]));
        (_moveFrom, _moveTo, _moveTime) = (Devices.LastPlace, Place(isTimed ? words[..^1] : words), 0);
        _moveLength = isTimed ? Number(words[^1]) : 0;
        if (_moveLength <= 0) Devices.Move(_moveTo);
    }

    static Vector2 Place(string[] words)
    {
        if (words is [var x, var y] && IsNumber(x)) return new(Number(x), Number(y));
        var name = string.Join(' ', words);
        return OnScreen.CenterOf(OnScreen.Find(name).FirstOrDefault() ?? throw new FormatException($"no active object is called {name}."));
    }

    static MouseButton ButtonOf(string[] words) => words is ["right", ..] ? MouseButton.Right : MouseButton.Left;

    static Key KeyOf(string name) =>
        name is [>= '0' and <= '9'] ? Key.Digit0 + (name[0] - '0')
        : Enum.IsDefined(typeof(Key), name) ? Enum.Parse<Key>(name)
        : throw new FormatException($"there is no key called {name}.");

    static bool IsNumber(string text) => float.TryParse(text, CultureInfo.InvariantCulture, out _);
    static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
