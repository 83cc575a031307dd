namespace Blastrix;

/// <summary>
/// Applies the map's temperature bands to the unit. Each damaging band burns it once per run, when the temperature has been reached.
/// </summary>
public class State_HeatDamager : MonoStateComponent
{
    const float BurnSeconds = 99, SecondsBeforeBurn = 1;

    [Authored, Resolved] DSGetter<DS_HeatDamager> _heatDamager = new();
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _playerPhysics = new();
    [Authored, Resolved] DSGetter<GameModeDataSet> _gameModeDataset = DSGetter<GameModeDataSet>.SingleGlobal();
    readonly List<IActor> _burns = [];
    int _currentBelongDepth;
    Routine? _routine;

    public float TargetTemperature => Bands[_currentBelongDepth].Temperature;
    public float Temperature { get => Heat.CurrentTemperature; set => Heat.CurrentTemperature = value; }

    DS_HeatDamager Heat => _heatDamager.Required;
    DepthTemperaturePack[] Bands => Heat.HeatDamagePoints;

    protected override void OnEnter()
    {
        base.OnEnter();
        _currentBelongDepth = 0;
        Heat.IsTemperatureChanging = true;
        Temperature = TargetTemperature;
        Heat.IsTemperatureChanging = false;
        foreach (var band in Bands) band.IsDamagedInAttempt = false;
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Heat.IsTemperatureChanging = false;
        StopAllRoutines();
        foreach (var burn in _burns.ToArray()) burn.StopIfNot();
    }

    void OnUpdate()
    {
        if (_gameModeDataset.Required.IsPaused) return;
        var depth = MathF.Abs(_playerPhysics.Required.Position.Y);
        if (_currentBelongDepth + 1 < Bands.Length && Bands[_currentBelongDepth + 1] is var next && depth > next.Depth)
        {
            EnterBand(_currentBelongDepth + 1);
            if (next is { IsDamaging: true, IsDamagedInAttempt: false })
            {
                next.IsDamagedInAttempt = true;
                StartRoutine(Burn());
            }
        }
        // Add some tolerance: the unit leaves a band only when it is above the start of the previous one.
        if (_currentBelongDepth > 0 && depth < Bands[_currentBelongDepth - 1].Depth) EnterBand(_currentBelongDepth - 1);
    }

    void EnterBand(int index)
    {
        _currentBelongDepth = index;
        this.StartCleanRoutine(ChangeTemperature(), ref _routine);
    }

    IEnumerator ChangeTemperature()
    {
        Heat.IsTemperatureChanging = true;
        while (Temperature != TargetTemperature)
        {
            var (gap, step) = (TargetTemperature - Temperature, Clock.Delta * Heat.TemperatureIncreaseSpeed);
            Temperature = MathF.Abs(gap) <= step ? TargetTemperature : Temperature + MathF.CopySign(step, gap);
            yield return null;
        }
        Heat.IsTemperatureChanging = false;
    }

    IEnumerator Burn()
    {
        while (Heat.IsTemperatureChanging) yield return null;
        var burn = _playerPhysics.Required.Actor!.TryAddEffect(Actor.FinalUser, Actor, Heat.DamageBlueprint, BurnSeconds,
            beginEffect: false, setParentOnEnter: true, snapPosRotToParent: true);
        if (burn is null) yield break;

        var damage = burn.GetDataSet<FloatOverTimeEffectDataset>();
        damage.ValueAdditionPerSecond = -Heat.HeatHealthDamage;
        damage.AdditionInterval = 1 / Heat.HeatHealthDamageFrequency;
        damage.InitialDelay = SecondsBeforeBurn;
        _burns.Add(burn);
        burn.onActorStop += Forget;
        burn.BeginIfNot();
    }

    // Effects are pooled: one that has ended may be used elsewhere when the state exits.
    void Forget(IActor burn)
    {
        burn.onActorStop -= Forget;
        _burns.Remove(burn);
    }
}

/// <summary>A map's temperature bands, and the unit's current temperature.</summary>
public class DS_HeatDamager : DataSet
{
    public SceneObject DamageBlueprint;
    /// <summary>Sorted by depth. The first one is required and is for the surface.</summary>
    public DepthTemperaturePack[] HeatDamagePoints = [];
    /// <summary>Health lost per second.</summary>
    public float HeatHealthDamage;
    /// <summary>Damage steps per second.</summary>
    public float HeatHealthDamageFrequency;
    /// <summary>Degrees per second.</summary>
    public float TemperatureIncreaseSpeed = 50;
    float _currentTemperature;
    bool _isTemperatureChanging;

    /// <summary>Raised with the old and the new temperature.</summary>
    public event Action<float, float>? onCurrentTemperatureChanged;
    public event Action<bool>? onIsTemperatureChangingChanged;

    public float CurrentTemperature
    {
        get => _currentTemperature;
        set
        {
            var old = _currentTemperature;
            _currentTemperature = value;
            if (old != value) onCurrentTemperatureChanged?.Invoke(old, value);
        }
    }

    public bool IsTemperatureChanging
    {
        get => _isTemperatureChanging;
        set
        {
            if (_isTemperatureChanging == value) return;
            _isTemperatureChanging = value;
            onIsTemperatureChangingChanged?.Invoke(value);
        }
    }
}

/// <summary>The temperature below a depth.</summary>
public class DepthTemperaturePack
{
    public float Depth;
    public int Temperature;
    public bool IsDamaging;

    public bool IsDamagedInAttempt { get; set; }
}

public class MNF_HeatDamager : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_HeatDamager> _pressureDamager = new();

    public override void OnInstallManifestData(IActor? actor) => _pressureDamager.InstallField(actor);
}
