/*
 * Turns a list of authored animations into clips on a ClipPlayer and plays them by name. Creation,
 * or an earlier use of Player, runs BuildClips, which adds the clips to the player and fills the
 * name dictionary. Play, CrossFade and Stop then check the object's state, look the name up and
 * pass the request on, while _currentPlaying records the entry last started. WhenTicked copies
 * speed and mode from the entries to the player, so setters only have to change the data.
 */
namespace Norvane;

public enum PlaybackMode { Loop = 0, PingPong = 1, Once = 2 }

/// <summary>Plays small named animations on its object, each with its own speed and playback mode.</summary>
public class QuickAnimComponent : Component, IChecked
{
    const string NothingPlays = "No animation is currently playing";

    [Authored] List<AnimData> _anims = [];
    /// <summary>Index of the animation that plays by itself.</summary>
    [Authored] int _first;
    [Authored] bool _playOnStart = true;
    [Authored] float _speedMultiplier = 1;
    [Authored] float _defaultCrossFadeDuration = 0.25f;

    readonly Dictionary<string, AnimData> _animsDictionary = [];
    ClipPlayer? _anim;
    AnimData? _currentPlaying;

    public List<AnimData> Anims { get => _anims; set => _anims = value; }
    public bool PlayOnStart { get => _playOnStart; set => _playOnStart = value; }
    public float SpeedMultiplier { get => _speedMultiplier; set => _speedMultiplier = value; }
    public float DefaultCrossFadeDuration { get => _defaultCrossFadeDuration; set => _defaultCrossFadeDuration = value; }
    /// <summary>
    /// Asks the player, whereas the CurrentlyPlaying members read _currentPlaying, which only Stop
    /// and disabling set back to null.
    /// </summary>
    public bool IsPlaying => _anim is { IsPlaying: true };

    /// <exception cref="InvalidOperationException">No animation is playing.</exception>
    public string CurrentlyPlayingClipName => _currentPlaying?.name ?? throw new InvalidOperationException(NothingPlays);

    public float CurrentlyPlayingClipSpeed
    {
        // This is the entry's own speed, before _speedMultiplier. With nothing playing, Current
        // logs an error and the result is 0.
        get => Current()?.speed ?? 0;
        set => Current()?.speed = value;
    }

    /// <summary>Setting it restarts the animation.</summary>
    public PlaybackMode CurrentlyPlayingClipMode
    {
        get => Current()?.type ?? PlaybackMode.Loop;
        set
        {
            if (Current() is { } current) SetClipMode(current.name, value);
        }
    }

    // Built on first use: an object below an inactive parent can be played before it is created.
    ClipPlayer Player => _anim ??= BuildClips();
    /// <summary>
    /// ElementAtOrDefault gives null for an index outside the list, so with two animations and
    /// _first at 2 nothing starts by itself.
    /// </summary>
    AnimData? AutoPlayed => _playOnStart ? _anims.ElementAtOrDefault(_first) : null;

    protected override void WhenCreated() => _anim ??= BuildClips();

    protected override void WhenEnabled()
    {
        Player.enabled = true;
        if (AutoPlayed is { } animation) Play(animation.name);
    }

    protected override void WhenStarted()
    {
        // WhenEnabled may have started this animation already; the comparison keeps it from
        // starting over.
        if (AutoPlayed is { } animation && animation != _currentPlaying) Play(animation.name);
    }

    protected override void WhenTicked()
    {
        foreach (var animation in _anims) ApplySettings(Player, animation);
    }

    protected override void WhenDisabled()
    {
        _currentPlaying = null;
        // Reads the field instead of Player, which would build the clips just to turn the player
        // off.
        if (_anim.IsAlive()) _anim.enabled = false;
    }

    public void Play(string clipName) => CrossFade(clipName, 0);
    public void CrossFade(string clipName) => CrossFade(clipName, _defaultCrossFadeDuration);

    public void CrossFade(string clipName, float time)
    {
        if (!CanPlay() || Require(clipName) is not { } animation) return;
        _currentPlaying = animation;
        Player.CrossFade(clipName, time);
    }

    public void Stop(string clipName)
    {
        if (!CanPlay() || Require(clipName) is null) return;
        _currentPlaying = null;
        // Player.Stop takes no name, so this check keeps a request for one clip from stopping
        // another.
        if (Player.CurrentClip == clipName) Player.Stop();
    }

    public bool HasAnimationClip(string clipName) => GetAnimationData(clipName) is not null;

    /// <summary>Builds a new clip on every call.</summary>
    public AnimationClip? GetAnimationClip(string clipName) => Require(clipName)?.GetClip();

    /// <summary>
    /// Looks up without Require, so an unknown name gives false and null with no error logged. A
    /// found name builds a new clip each time.
    /// </summary>
    public bool TryGetAnimationClip(string clipName, [NotNullWhen(true)] out AnimationClip? clip) =>
        (clip = GetAnimationData(clipName)?.GetClip()) is not null;

    public float GetClipSpeed(string clipName) => Require(clipName)?.speed ?? 0;
    public void SetClipSpeed(string clipName, float speed) => Require(clipName)?.speed = speed;
    public PlaybackMode GetClipMode(string clipName) => Require(clipName)?.type ?? PlaybackMode.Loop;

    /// <summary>Restarts the animation if it is the one playing.</summary>
    public void SetClipMode(string clipName, PlaybackMode mode)
    {
        if (Require(clipName) is not { } animation) return;
        animation.type = mode;
        if (animation == _currentPlaying) Play(clipName);
    }

    /// <summary>
    /// Reuses a ClipPlayer already on the object or adds one. Clips enter the player only here, so
    /// Anims must be filled before Player is first used.
    /// </summary>
    ClipPlayer BuildClips()
    {
        var player = GetComponent<ClipPlayer>() ?? sceneObject.AddComponent<ClipPlayer>();
        foreach (var animation in _anims)
        {
            player.Add(animation.name, animation.GetClip());
            // A repeated name overwrites the earlier entry, leaving fewer keys than animations;
            // GetAnimationData relies on that difference.
            _animsDictionary[animation.name] = animation;
            ApplySettings(player, animation);
        }
        return player;
    }

    void ApplySettings(ClipPlayer player, AnimData animation)
    {
        if (player.StateOf(animation.name) is not { } state) return;
        var speed = animation.speed * _speedMultiplier;
        if (state.Speed != speed) state.Speed = speed;
        state.Mode = animation.type switch
        {
            PlaybackMode.Loop => ClipMode.Loop,
            PlaybackMode.PingPong => ClipMode.PingPong,
            _ => ClipMode.Once,
        };
    }

    /// <summary>
    /// Tests the object's own active flag, then the component's, and logs the first that fails.
    /// Callers look the name up only after this passes, so a refused call logs one error.
    /// </summary>
    bool CanPlay()
    {
        if (!sceneObject.ActiveSelf) Log.Error("Quick Anim cannot be played when sceneObject is not active.", sceneObject);
        else if (!enabled) Log.Error("Quick Anim cannot be played when component is not active.", sceneObject);
        else return true;
        return false;
    }

    AnimData? Current()
    {
        if (_currentPlaying is null) Log.Error(NothingPlays, sceneObject);
        return _currentPlaying;
    }

    AnimData? Require(string clipName)
    {
        var animation = GetAnimationData(clipName);
        if (animation is null) Log.Error("Unable to find clip with name " + clipName, sceneObject);
        return animation;
    }

    AnimData? GetAnimationData(string clipName)
    {
        // Equal counts are taken to mean that the clips are built and no name repeats. Two entries
        // called hit leave one key, 1 differs from 2, and the list is searched instead.
        if (_animsDictionary.Count == _anims.Count) return _animsDictionary.GetValueOrDefault(clipName);
        // The dictionary may not exist yet. For duplicate names, the first one is used.
        foreach (var animation in _anims)
            if (animation.name == clipName) return animation;
        return null;
    }

    /// <summary>
    /// SelectMany is lazy: each entry's clip is built anew when the caller enumerates that far.
    /// </summary>
    IEnumerable<string> IChecked.Faults() => _anims.SelectMany(animation => animation.GetClip().FaultsOn(sceneObject));

    /// <summary>One animation: a shared clip, curves and events of its own, or both.</summary>
    public class AnimData
    {
        public string name = "";
        [Authored("mode")] public PlaybackMode type = PlaybackMode.Once;
        public float speed = 1;
        /// <summary>A clip asset whose tracks and events the animation starts from.</summary>
        public AnimationClip? source;
        public List<Binding> bindings = [];
        public List<Event> events = [];
        /// <summary>The clip built last.</summary>
        [RunTime] public AnimationClip? clip;

        public AnimationClip GetClip()
        {
            // The clone keeps the shared asset unchanged; adding to source itself would pile up
            // curves and events with every call.
            clip = source.IsAlive() ? Objects.Clone(source) : DataAsset.Make<AnimationClip>();
            clip.name = name;
            foreach (var binding in bindings) clip.Add(binding.Target, binding.curve);
            foreach (var moment in events) clip.Add(moment.ToClipEvent());
            return clip;
        }
    }

    /// <summary>A curve for one property of a component below the animated object.</summary>
    public class Binding
    {
        public string path = "";
        public string propName = "";
        /// <summary>The component's type name; empty for position, rotation and scale.</summary>
        [Authored("component")] public string type = "";
        public AnimationCurve curve = new();

        /// <summary>
        /// Builds the address of the curve. Path Body, type UI.Image and property alpha give
        /// Body/Image.alpha; an empty path and type with property position give just position.
        /// </summary>
        internal string Target
        {
            get
            {
                // Without a dot LastIndexOf gives -1, so the slice starts at 0 and keeps the whole
                // name.
                var component = type[(type.LastIndexOf('.') + 1)..];
                var member = component is "" or nameof(Transform) or nameof(SceneObject) ? propName : $"{component}.{propName}";
                return path.Length == 0 ? member : $"{path}/{member}";
            }
        }
    }

    /// <summary>Calls a method of the object's components at a time, with the parameter that is set.</summary>
    public class Event
    {
        public float time;
        public string funtionName = "";
        public string? stringParam;
        public EngineObject? objRefParam;
        public float floatParam;
        public int intParam;

        /// <summary>
        /// Text and object are passed on as they are, but both numbers share one field and
        /// floatParam goes first: 0.5 and 3 give 0.5, 0 and 3 give 3, and two zeros give null.
        /// </summary>
        internal ClipEvent ToClipEvent() => new()
        {
            Time = time,
            Call = funtionName,
            Value = new()
            {
                Text = stringParam, Object = objRefParam, Number = floatParam != 0 ? floatParam : intParam != 0 ? intParam : null
            },
        };
    }
}
