/*
 * Runs hold-to-fire shooting as two routines that share the heat in AutomatedLauncherDataset.
 * StartShooting starts MainRoutine, which warms up a cold launcher, steps through Burst and then
 * waits out overheating or a lack of ammunition. CoolDownRoutine runs from OnEnter to OnExit and
 * lowers the heat each frame; MainRoutine depends on it to clear IsOverHeated. Subclasses hook in
 * through the empty virtual methods.
 */
namespace Blastrix;

/// <summary>
/// Fires at a fixed rate from the start event to the stop event. Shots heat the launcher; when overheated, it pauses until it is cold.
/// </summary>
public class AutomatedLauncherBaseState : LauncherBaseState
{
    [Authored, Resolved] DSGetter<AutomatedLauncherDataset> _automatedLauncherDataset = new();
    [Authored] EventField _startShootingEvent = new();
    [Authored] EventField _stopShootingEvent = new();
    Routine? _mainRoutine;
    bool _isTryingToShoot;

    public bool IsShooting { get => Automatic.IsShooting; set => Automatic.IsShooting = value; }
    public bool IsOverHeated { get => Automatic.IsOverHeated; set => Automatic.IsOverHeated = value; }
    public float HeatMeter { get => Automatic.HeatMeter; set => Automatic.HeatMeter = value; }
    public float LastShootTime { get => Automatic.LastShootTime; set => Automatic.LastShootTime = value; }

    AutomatedLauncherDataset Automatic => _automatedLauncherDataset.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(CoolDownRoutine());
        RegisterToEventField(_startShootingEvent, StartShooting);
        RegisterToEventField(_stopShootingEvent, StopShooting);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _isTryingToShoot = IsShooting = IsOverHeated = false;
        // Runs even if nothing was being fired, and before the heat is reset, so an override can
        // still read the last heat.
        OnShootingEnded();
        HeatMeter = 0;
    }

    protected virtual void StartShooting(EventArgs args)
    {
        if (_isTryingToShoot) return;
        _isTryingToShoot = true;
        _mainRoutine = StartRoutine(MainRoutine());
    }

    protected virtual void StopShooting(EventArgs args)
    {
        if (!_isTryingToShoot) return;
        // This can cut the routine in the middle of a burst or warm-up, so the flags are reset
        // here. Heat and IsOverHeated stay, and a quick restart resumes from them.
        StopRoutine(_mainRoutine);
        _isTryingToShoot = IsShooting = false;
        OnShootingEnded();
    }

    protected virtual IEnumerator MainRoutine()
    {
        while (_isTryingToShoot)
        {
            while (IsOverHeated) yield return Wait.Frame;
            IsShooting = true;
            // Overheating ends only at a heat of 0 or below, so each recovery passes through this
            // warm-up again, while a restart with heat left skips it.
            if (HeatMeter <= 0)
            {
                OnStartMechanicsUp();
                yield return Wait.Seconds(Automatic.ColdStartShootingDelay);
                OnMechanicsStarted();
            }
            // Iterate it here: a nested routine would continue the burst after this one is stopped.
            if (Launcher.AmmoCount > 0)
                for (var burst = Burst(); burst.MoveNext();) yield return burst.Current;
            IsShooting = false;

            if (HeatMeter >= 1)
            {
                IsOverHeated = true;
                OnOverHeated();
                while (IsOverHeated) yield return Wait.Frame;
            }
            while (Launcher.AmmoCount <= 0) yield return Wait.Frame;
            yield return Wait.Frame;
        }
    }

    IEnumerator Burst()
    {
        OnStartShooting();
        while (HeatMeter < 1)
        {
            while (Clock.Now - LastShootTime < 1 / Automatic.FireRate) yield return Wait.Frame;
            // The time outlives a stop, so rapid re-pressing cannot beat the fire rate. At a
            // FireRate of 10, shots are at least 0.1 s apart, and the yield below allows at most
            // one per frame.
            LastShootTime = Clock.Now;
            HeatMeter += Automatic.HeatPerFire;
            Launch(default);
            if (Launcher.AmmoCount < 1) break;
            yield return Wait.Frame;
        }
        OnShootingEnded();
    }

    protected virtual IEnumerator CoolDownRoutine()
    {
        while (true)
        {
            // The last step may leave the meter slightly under 0, which is why tests for a cold
            // launcher use <= 0.
            if (HeatMeter > 0) HeatMeter -= Automatic.CoolingPerSecond * Clock.Delta;
            if (HeatMeter <= 0) IsOverHeated = false;
            yield return Wait.Frame;
        }
    }

    /// <summary>Called before and after the delay of a cold start.</summary>
    protected virtual void OnStartMechanicsUp() { }
    protected virtual void OnMechanicsStarted() { }
    protected virtual void OnOverHeated() { }
    protected virtual void OnStartShooting() { }
    /// <summary>
    /// Can come twice for one burst, from Burst and then from StopShooting, or without
    /// OnStartShooting after a stop during the warm-up, so overrides must tolerate both.
    /// </summary>
    protected virtual void OnShootingEnded() { }
}

/// <summary>The fire rate and heat of a hold-to-fire launcher.</summary>
public class AutomatedLauncherDataset : DataSet
{
    /// <summary>Shots a second.</summary>
    public float FireRate = 10;
    /// <summary>The heat lost per 1/60 second, depending on the heat.</summary>
    public AnimationCurve CoolDownCurve = AnimationCurve.Linear(0, 0.001f, 1, 0.001f);
    public float CoolDownCurveMultiplier = 2;
    public float OverHeatedCoolDownMultiplier = 2;
    public float HeatPerFire = 0.01f;
    public float ColdStartShootingDelay = 0.15f;

    public float LastShootTime { get; set; }
    /// <summary>The launcher overheats at 1.</summary>
    public float HeatMeter { get; set; }
    public bool IsShooting { get; set; }
    public bool IsOverHeated { get; set; }
    /// <summary>
    /// With the defaults this is 0.001 * 2 * 1 * 60 = 0.12 a second, and 0.24 once overheated, so a
    /// full meter then empties in about 4.2 s.
    /// </summary>
    public float CoolingPerSecond =>
        CoolDownCurve.Evaluate(HeatMeter) * CoolDownCurveMultiplier * (IsOverHeated ? OverHeatedCoolDownMultiplier : 1) * 60;
}

public class AutomatedLauncherManifest : TemplateSingleDataManifest<AutomatedLauncherDataset>;
