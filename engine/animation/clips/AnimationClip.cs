namespace Engine;

/// <summary>What a clip does when it reaches its end.</summary>
public enum ClipMode { Once, Loop, PingPong }

/// <summary>
/// Animated values of an object and its descendants, with events. Several players can play the same clip. The format is described in
/// <c>content/README.md</c>.
/// </summary>
public sealed class AnimationClip : DataAsset
{
    [Authored] ClipTracks _tracks = ClipTracks.None;
    [Authored] List<ClipEvent> _events = [];
    [Authored] ClipMode _mode;
    [Authored] float _length;

    List<ClipEvent>? _inOrder;

    public ClipMode Mode { get => _mode; set => _mode = value; }

    /// <summary>In seconds. By default, the time of the last key or event.</summary>
    public float Length
    {
        get
        {
            var length = Math.Max(_length, _tracks.Length);
            foreach (var moment in _events) length = Math.Max(length, moment.Time);
            return length;
        }
        set => _length = value;
    }

    /// <summary>Sorted by time.</summary>
    public IReadOnlyList<ClipEvent> Events => _inOrder ??= [.. _events.OrderBy(moment => moment.Time)];

    internal ClipTrack[] Tracks => _tracks.All;

    /// <summary>Whether the clip moves or rotates the player's own object.</summary>
    internal bool MovesItself => _tracks.Own.Length > 0;

    /// <summary>Returns the position and rotation of the player's own object, in degrees.</summary>
    internal (Vector3 Position, Vector3 Degrees) PlaceAt(float time)
    {
        var (position, degrees) = (Vector4.Zero, Vector4.Zero);
        foreach (var track in _tracks.Own)
            if (track.Member.IsAngle) degrees += track.At(time);
            else position += track.At(time);
        return (position.AsVector3(), degrees.AsVector3());
    }

    /// <summary>Adds a curve from code. The target is written as in content files: <c>Look/Image.color.a</c>.</summary>
    /// <exception cref="FormatException">The target cannot be animated.</exception>
    public void Add(string target, AnimationCurve curve)
    {
        var track = ClipTrack.Parse(target);
        track.SetCurve(curve);
        _tracks = new([.. _tracks.All, track]);
    }

    public void Add(ClipEvent moment)
    {
        _events.Add(moment);
        _inOrder = null;
    }

    /// <summary>Returns a sentence for each thing that the clip needs and the object does not have.</summary>
    public IEnumerable<string> FaultsOn(SceneObject root)
    {
        foreach (var track in Tracks)
            if (track.FindOwner(root) is null) yield return $"The clip {name} moves {track.Name}, which is not there.";
        foreach (var moment in _events)
            if (moment.Call.Length > 0 && !NamedCalls.IsKnown(root, moment.Call))
                yield return $"The clip {name} calls {moment.Call}, which no component of {root.name} knows.";
    }
}

/// <summary>
/// An event at a time of the clip. Its name is reported to listeners of the playing state, and it can call a method on the components of
/// the player's object.
/// </summary>
public sealed class ClipEvent
{
    [Authored("time")] public float Time;
    [Authored("name")] public string Name = "";
    [Authored("call")] public string Call = "";
    [Inlined] public CallValue Value;
}

/// <summary>All tracks of a clip.</summary>
sealed class ClipTracks(ClipTrack[] all) : IContentValue<ClipTracks>
{
    public static readonly ClipTracks None = new([]);

    public ClipTrack[] All { get; } = all;
    /// <summary>The tracks that move or rotate the player's own object.</summary>
    public ClipTrack[] Own { get; } = [.. all.Where(track => track.IsOwnMotion)];
    public float Length { get; } = all.Length == 0 ? 0 : all.Max(track => track.Length);

    static ClipTracks IContentValue<ClipTracks>.Read(ContentNode node)
    {
        if (node.Kind != NodeKind.Record)
            throw node.Wrong("The tracks of a clip are a record: \"Look/SpriteRenderer.color\": [[time, value], …].");
        return new([.. node.Members.Select(member =>
        {
            ClipTrack track;
            try { track = ClipTrack.Parse(member.Key); }
            catch (FormatException error) { throw member.Value.Wrong(error.Message); }
            track.Read(member.Value);
            return track;
        })]);
    }
}

/// <summary>The animation of one value, with the path to its owner.</summary>
sealed class ClipTrack
{
    static readonly string[] _ownWords = ["active", "position", "rotation", "scale"];
    static readonly string _places = "xyzw", _colours = "rgba";

    string[] _path = [];
    Type _owner = typeof(SceneObject);
    int _number = 1;

    // Either a curve for each of the animated numbers, or steps for values that can only be replaced.
    AnimationCurve?[] _curves = [];
    float[] _times = [];
    object?[] _values = [];
    int _channel = -1;

    ClipTrack() { }

    public string Name { get; private init; } = "";
    public AnimatedMember Member { get; private set; } = null!;
    public bool IsOwnMotion => _path.Length == 0 && _owner == typeof(Transform) && !Name.StartsWith("scale", StringComparison.Ordinal);
    /// <summary>1 for each of the four numbers that is animated, 0 for the others.</summary>
    public Vector4 Channels { get; private set; }
    public float Length { get; private set; }

    /// <summary>
    /// Parses a path such as <c>Child/Component.field.x</c>. The scene object's own properties are written without a component.
    /// </summary>
    public static ClipTrack Parse(string name)
    {
        var slash = name.LastIndexOf('/');
        var dot = name.IndexOf('.', slash + 1);
        var isOwn = _ownWords.Contains(name[(slash + 1)..].Split('.')[0]);
        var steps = isOwn ? slash < 0 ? "" : name[..slash]
            : dot < 0 ? throw new FormatException($"{name} names no field; write it as Child/Component.field.") : name[..dot];
        var field = isOwn ? name[(slash + 1)..] : name[(dot + 1)..];

        var track = new ClipTrack { Name = name };
        track._path = steps.Length == 0 ? [] : steps.Split('/');
        var word = field.Split('.')[0];
        if (_ownWords.Contains(word)) track._owner = word == "active" ? typeof(SceneObject) : typeof(Transform);
        else track.TakeComponent();

        var member = AnimatedMember.Find(track._owner, field);
        if (member is null && field.LastIndexOf('.') is > 0 and var last && field.Length == last + 2)
        {
            track._channel = Math.Max(_places.IndexOf(field[^1]), _colours.IndexOf(field[^1]));
            member = AnimatedMember.Find(track._owner, field[..last]);
            if (member is not null && (track._channel < 0 || track._channel >= member.Width)) member = null;
        }
        track.Member = member ?? throw new FormatException($"{name} cannot be moved: {TypeNames.Written(track._owner)} has no such value.");
        return track;
    }

    void TakeComponent()
    {
        var last = _path[^1];
        if (last.IndexOf('#') is > 0 and var mark && int.TryParse(last.AsSpan(mark + 1), out _number)) last = last[..mark];
        _owner = Content.ComponentNamed(last) ?? throw new FormatException($"{Name}: there is no component type {last}.");
        _path = _path[..^1];
    }

    /// <summary>Returns the scene object or component that has the value; null if there is none.</summary>
    public EngineObject? FindOwner(SceneObject root)
    {
        var at = root;
        foreach (var step in _path)
        {
            SceneObject? next = null;
            foreach (var child in at.transform.Children)
                if (child.name == step) { next = child.sceneObject; break; }
            if (next is null) return null;
            at = next;
        }
        if (_owner == typeof(SceneObject)) return at;
        if (_owner == typeof(Transform)) return at.transform;
        var count = _number;
        foreach (var component in at.ComponentList)
            if (_owner.IsInstanceOfType(component) && !component.IsGone && --count == 0) return component;
        return null;
    }

    public Vector4 At(float time)
    {
        var value = Vector4.Zero;
        for (var i = 0; i < _curves.Length; i++)
            if (_curves[i] is { } curve) value[i] = curve.Evaluate(time);
        return value;
    }

    public object? WholeAt(float time)
    {
        var at = 0;
        while (at + 1 < _times.Length && _times[at + 1] <= time + 1e-5f) at++;
        return _values[at];
    }

    /// <summary>
    /// Sets the curve for a single number. For a rotation, that is the angle around z; for a scale, both width and height.
    /// </summary>
    public void SetCurve(AnimationCurve curve)
    {
        if (Member.Width == 0) throw new FormatException($"{Name} is not a number and has no curve.");
        var curves = new AnimationCurve?[4];
        if (_channel >= 0) curves[_channel] = curve;
        else if (Member.IsAngle) curves[2] = curve;
        else if (Name.EndsWith("scale", StringComparison.Ordinal)) curves[0] = curves[1] = curve;
        else if (Member.Width == 1 || Member is MaterialValue) curves[0] = curve;
        else throw new FormatException($"{Name} has {Member.Width} numbers; write them all, or one of them as {Name}.x.");
        SetCurves(curves);
    }

    void SetCurves(AnimationCurve?[] set)
    {
        _curves = set;
        for (var i = 0; i < 4; i++)
            if (_curves[i] is { Length: > 0 } curve)
            {
                Channels += Axis(i);
                Length = Math.Max(Length, curve[curve.Length - 1].Time);
            }
    }

    static Vector4 Axis(int i)
    {
        var axis = Vector4.Zero;
        axis[i] = 1;
        return axis;
    }

    public void Read(ContentNode node)
    {
        if (Member.Width == 0) ReadSteps(node);
        else if (!IsPlainCurve(node)) ReadPoints(node);
        else
            try { SetCurve(AnimationCurve.ReadFrom(node)); }
            catch (FormatException error) { throw node.Wrong(error.Message); }
    }

    /// <summary>Whether the points are single numbers, which can use the full notation of curves.</summary>
    static bool IsPlainCurve(ContentNode node) =>
        node.Kind == NodeKind.Record || node.AsList().Count > 0 && node.AsList()[0].AsList() is [_, { Kind: NodeKind.Number }, ..];

    void ReadSteps(ContentNode node)
    {
        var points = node.AsList();
        if (points.Count == 0) throw node.Wrong("A track needs a value.");
        (_times, _values) = (new float[points.Count], new object?[points.Count]);
        for (var i = 0; i < points.Count; i++)
        {
            if (points[i].AsList() is not [var time, var value]) throw points[i].Wrong("A point of this track is [time, value].");
            _times[i] = time.AsFloat();
            if (i > 0 && _times[i] <= _times[i - 1]) throw points[i].Wrong("The points of a track must be in time order.");
            _values[i] = ReadWhole(value);
        }
        Length = _times[^1];
    }

    object? ReadWhole(ContentNode value)
    {
        var type = Member.Type;
        if (value.Kind == NodeKind.Null) return type.IsValueType ? throw value.Wrong("This track cannot be null.") : null;
        return type == typeof(bool) ? value.AsBool()
            : type == typeof(string) ? value.AsText()
            : type.IsEnum ? value.AsEnum(type) : References.Find(type, value.AsText(), value, default);
    }

    /// <summary>Reads points with several numbers: <c>[time, [x, y], "OutBack"]</c> or <c>[time, "#rrggbb"]</c>.</summary>
    void ReadPoints(ContentNode node)
    {
        var width = 0;
        var curves = new AnimationCurve?[4];
        foreach (var point in node.AsList())
        {
            var parts = point.AsList();
            if (parts.Count is < 2 or > 3) throw point.Wrong("A point of this track is [time, value] or [time, value, ease].");
            var numbers = parts[1].Kind == NodeKind.Text ? Split(parts[1].AsColor()) : parts[1].AsNumbers(2, Member.Width);
            if (_channel >= 0) throw parts[1].Wrong($"{Name} is a single number.");
            if (width == 0) width = numbers.Length;
            if (numbers.Length != width || numbers.Length > Member.Width) throw parts[1].Wrong($"Expected {width} numbers.");
            for (var i = 0; i < width; i++)
            {
                curves[i] ??= new();
                if (parts.Count == 3) curves[i]!.AddEased(parts[0].AsFloat(), numbers[i], parts[2].AsEnum<Ease>(), point);
                else curves[i]!.Add(new(parts[0].AsFloat(), numbers[i], float.NaN, float.NaN), point);
            }
        }
        if (width == 0) throw node.Wrong("A track needs a value.");
        foreach (var curve in curves) curve?.Settle();
        SetCurves(curves);
    }

    static float[] Split(Color color) => [color.R, color.G, color.B, color.A];
}
