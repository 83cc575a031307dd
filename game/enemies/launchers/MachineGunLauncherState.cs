/*
 * Adds sound and a heat display to an automatic launcher by overriding the hooks for its firing
 * phases. The spin-up sound starts with the mechanics and fades out once they run, the timeline
 * plays from the start of shooting to its end, and overheating has its own sound. Independently of
 * these phases, the heat is copied to the model on every update.
 */
namespace Blastrix;

/// <summary>An automatic launcher with sounds for spinning up, firing and overheating, whose model glows with its heat.</summary>
public class MachineGunLauncherState : AutomatedLauncherBaseState
{
    const float HeatUpFadeSeconds = 1;

    [Authored, Resolved] DSGetter<BrixSoundDataSet> _overHeatedSound = new();
    [Authored, Resolved] DSGetter<BrixTimelineDataset> _timelineDataset = new();
    [Authored, Resolved] DSGetter<LauncherModelInstanceDataset> _modelInstance = new();
    [Authored] AudioSource _heatUpSound;
    Tween? _fade;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, ShowHeat);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // The fade would stop the sound only on completing, so once it is killed the sound needs
        // its own stop.
        _fade?.Kill();
        _heatUpSound.Stop();
    }

    protected override void OnStartMechanicsUp()
    {
        // Stop the last fade-out, or it would silence this start.
        _fade?.Kill();
        // An earlier fade leaves the volume at or near 0.
        _heatUpSound.Volume = 1;
        _heatUpSound.Play();
    }

    protected override void OnMechanicsStarted() => _fade = _heatUpSound.VolumeTo(0, HeatUpFadeSeconds).Then(_heatUpSound.Stop);
    protected override void OnStartShooting() => _timelineDataset.Required.Play();
    protected override void OnShootingEnded() => _timelineDataset.Required.StopIfNot();
    protected override void OnOverHeated() => _overHeatedSound.Required.PlayRandom(1);

    void ShowHeat()
    {
        // The launcher may have no model yet, or get another one, so it is looked up each time.
        if (_modelInstance.Required.LauncherModelInstance is { } model)
            model.GetDataSet<PercentageEffectedObjectsDataset>().Percentage = HeatMeter;
    }
}
