namespace Engine;

/// <summary>
/// Emits particles: small sprites that move, rotate, grow and fade. It also plays and stops the systems on child objects. It plays until
/// its last particle has disappeared; stopping it only stops the emission.
/// </summary>
public sealed partial class ParticleSystem : Renderer
{
    /// <summary>In units per frame.</summary>
    const float LongestStep = 2;

    static readonly Roll<ParticleSystem> _running = new();

    [Authored] float _duration = 1;
    [Authored] bool _loops;
    [Authored] bool _playsWhenEnabled = true;
    [Authored] float _startDelay;
    [Authored] float _simulationSpeed = 1;
    [Authored] bool _ignoresTimeScale;
    [Authored] bool _staysInWorld = true;
    [Authored] int _most = 500;
    [Authored] ParticleStopAction _whenStopped;

    [Authored] bool _emits = true;
    [Authored] float _rate;
    [Authored] float _ratePerUnit;
    [Authored] List<ParticleBurst> _bursts = [];
    [Authored] ParticleShape _shape = new();

    [Authored] List<Sprite> _sprites = [];
    [Authored] FloatRange _lifetime = 1;
    [Authored] FloatRange _speed = 1;
    [Authored] FloatRange _size = 1;
    [Authored] FloatRange _angle;
    [Authored] FloatRange _spin;
    [Authored] ColorRange _color = new(Engine.Color.White);

    [Authored] Vector2 _gravity;
    [Authored] float _drag;
    [Authored] AnimationCurve? _sizeOverLife;
    [Authored] Gradient? _colorOverLife;
    [Authored] bool _facesItsWay;
    [Authored] float _stretch;
    [Authored] float _tail;

    float _age, _owed;
    int _nextBurst;
    bool _isEmitting, _isPlaying, _awaitsEnd;
    /// <summary>The position in the last frame, and the movement up to it.</summary>
    Vector3 _lastPlace, _lastWay;
    uint _dice = 1;

    static ParticleSystem() => Loop.Add(Phase.Layout, static () =>
    {
        foreach (var system in _running) system?.Advance();
        _running.Close();
    }, order: 100);

    public ParticleSystem() => IsLit = false;

    /// <summary>Raised once when this system and its child systems have finished.</summary>
    public event Action<ParticleSystem>? Stopped;

    public float Duration { get => _duration; set => _duration = value; }
    public bool Loops { get => _loops; set => _loops = value; }
    public float StartDelay { get => _startDelay; set => _startDelay = value; }
    public float SimulationSpeed { get => _simulationSpeed; set => _simulationSpeed = value; }
    /// <summary>If true, uses real time, as for effects on menus.</summary>
    public bool IgnoresTimeScale { get => _ignoresTimeScale; set => _ignoresTimeScale = value; }
    /// <summary>If true, emitted particles stay where they are when the object moves.</summary>
    public bool StaysInWorld { get => _staysInWorld; set => _staysInWorld = value; }
    /// <summary>The maximum number of particles at a time.</summary>
    public int Most { get => _most; set => _most = value; }
    public ParticleStopAction WhenStopped { get => _whenStopped; set => _whenStopped = value; }

    /// <summary>Whether it emits particles by itself while it plays.</summary>
    public bool Emits { get => _emits; set => _emits = value; }
    /// <summary>Particles per second.</summary>
    public float Rate { get => _rate; set => _rate = value; }
    /// <summary>Particles per unit that the object moves.</summary>
    public float RatePerUnit { get => _ratePerUnit; set => _ratePerUnit = value; }
    public List<ParticleBurst> Bursts => _bursts;
    public ParticleShape Shape => _shape;
    /// <summary>The sprites, one of which is picked at random for each particle.</summary>
    public List<Sprite> Sprites => _sprites;

    public FloatRange Lifetime { get => _lifetime; set => _lifetime = value; }
    public FloatRange Speed { get => _speed; set => _speed = value; }
    public FloatRange Size { get => _size; set => _size = value; }
    /// <summary>The initial rotation, and the rotation per second, in degrees.</summary>
    public FloatRange Angle { get => _angle; set => _angle = value; }
    public FloatRange Spin { get => _spin; set => _spin = value; }
    public ColorRange Color { get => _color; set => _color = value; }

    public Vector2 Gravity { get => _gravity; set => _gravity = value; }
    /// <summary>How quickly particles slow down: after 1/drag seconds, about a third of the speed is left.</summary>
    public float Drag { get => _drag; set => _drag = value; }
    /// <summary>Factors over the lifetime from 0 to 1.</summary>
    public AnimationCurve? SizeOverLife { get => _sizeOverLife; set => _sizeOverLife = value; }
    public Gradient? ColorOverLife { get => _colorOverLife; set => _colorOverLife = value; }
    /// <summary>Whether particles point in the direction in which they move.</summary>
    public bool FacesItsWay { get => _facesItsWay; set => _facesItsWay = value; }
    /// <summary>How much particles are stretched by their speed, as the seconds of movement that they cover.</summary>
    public float Stretch { get => _stretch; set => _stretch = value; }
    /// <summary>The length of each particle's tail, as a share of its lifetime.</summary>
    public float Tail { get => _tail; set => _tail = value; }
    /// <summary>A number for the material, which reads it as "_Custom".</summary>
    public float Custom { get; set; }

    /// <summary>True from the start until the last particle has disappeared.</summary>
    public bool IsPlaying => _isPlaying;
    public bool IsEmitting => _isEmitting;
    public int ParticleCount => _count;

    /// <summary>Whether this system or one of its child systems is still playing.</summary>
    public bool IsAnyPlaying
    {
        get
        {
            if (_isPlaying) return true;
            var all = Scratch<ParticleSystem>.Rent();
            sceneObject.GetComponentsInChildren(all);
            var any = all.Exists(static system => system._isPlaying);
            Scratch<ParticleSystem>.Return(all);
            return any;
        }
    }

    /// <summary>Starts from the beginning, or lets a stopped system continue to emit. Does nothing if it is playing.</summary>
    public void Play(bool withChildren = true) => ForAll(withChildren, static system => system.Begin());

    /// <summary>Starts from the beginning even if it is playing. Existing particles are kept.</summary>
    public void Restart()
    {
        Stop();
        Play();
    }

    /// <summary>Stops the emission. Existing particles are kept unless <c>clear</c> is set.</summary>
    public void Stop(bool withChildren = true, bool clear = false)
    {
        ForAll(withChildren, static system => system._isEmitting = false);
        if (clear) Clear(withChildren);
    }

    /// <summary>Removes all particles immediately.</summary>
    public void Clear(bool withChildren = true) => ForAll(withChildren, static system => system.RemoveParticles());

    void RemoveParticles()
    {
        _count = 0;
        ShownBy?.MarkShapeChanged();
    }

    void ForAll(bool withChildren, Action<ParticleSystem> action)
    {
        if (!withChildren)
        {
            action(this);
            return;
        }
        var all = Scratch<ParticleSystem>.Rent();
        sceneObject.GetComponentsInChildren(all, includeInactive: true);
        foreach (var system in all) action(system);
        Scratch<ParticleSystem>.Return(all);
    }

    void Begin()
    {
        if (_isEmitting || !IsActiveAndEnabled) return;
        _isEmitting = _isPlaying = _awaitsEnd = true;
        _age = -_startDelay;
        _owed = 0;
        _nextBurst = 0;
        _lastPlace = transform.Position;
        _lastWay = default;
    }

    protected internal override void WhenEnabled()
    {
        base.WhenEnabled();
        _dice = (uint)Chance.Cosmetic.Next(1, int.MaxValue);
        _running.Add(this);
        if (_playsWhenEnabled) Begin();
    }

    protected internal override void WhenDisabled()
    {
        base.WhenDisabled();
        _running.Remove(this);
        _isEmitting = _isPlaying = _awaitsEnd = false;
        RemoveParticles();
    }

    void Advance()
    {
        if (!_isPlaying)
        {
            if (_awaitsEnd && !IsAnyPlaying) End();
            return;
        }
        var seconds = (_ignoresTimeScale ? Clock.RealDelta : Clock.Delta) * _simulationSpeed;
        var before = _count;
        Move(seconds);
        if (_isEmitting) Emit(seconds);
        if (before + _count > 0) ShownBy?.MarkShapeChanged();
        if (!_isEmitting && _count == 0) _isPlaying = false;
        if (!_isPlaying && !IsAnyPlaying) End();
    }

    void End()
    {
        _awaitsEnd = false;
        if (Stopped is { } listeners)
            foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener, this, this);
        if (_whenStopped == ParticleStopAction.Deactivate) sceneObject.SetActive(false);
        else if (_whenStopped == ParticleStopAction.Destroy) Objects.Destroy(sceneObject);
    }

    /// <summary>Emits the particles that are due in this time span: the bursts, and those by time and distance.</summary>
    void Emit(float seconds)
    {
        _age += seconds;
        if (_age < 0) return;
        var here = transform.Position;
        if (_emits)
        {
            while (_nextBurst < _bursts.Count && _bursts[_nextBurst].Time <= _age)
                Throw((int)MathF.Round(_bursts[_nextBurst++].Count.At(Dice())));
            _owed += Math.Min(seconds, _age) * _rate + Vector3.Distance(here, _lastPlace) * _ratePerUnit;
            var due = (int)_owed;
            _owed -= due;
            // Spread the particles along the way, or a fast object would leave clusters. After a longer step, it was teleported.
            var way = _ratePerUnit > 0 && _staysInWorld ? here - _lastPlace : default;
            if (way.Length() >= LongestStep) way = default;
            // Half of the turn since the last frame bends the trail, so that a swing leaves an arc.
            Throw(due, way, bend: _lastWay == default || way == default ? default : (way - _lastWay) / 2);
            _lastWay = way;
        }
        _lastPlace = here;
        if (_age < _duration) return;
        if (!_loops)
        {
            _isEmitting = false;
            return;
        }
        _age = _duration > 0 ? _age % _duration : 0;
        _nextBurst = 0;
    }

    /// <summary>
    /// Returns a random number from 0 to 1. It has its own generator, so that effects never change the game's random numbers.
    /// </summary>
    float Dice()
    {
        _dice ^= _dice << 13;
        _dice ^= _dice >> 17;
        _dice ^= _dice << 5;
        return (_dice >> 8) * (1f / 0xffffff);
    }
}
