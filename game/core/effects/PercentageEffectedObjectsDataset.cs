/*
 * Extends the shared percentage to animator parameters and per-renderer material values, and adds
 * a state that drives it. The data set only contributes more pack lists; its base class stores the
 * value and passes it on. The state writes the percentage once on entry, or follows a curve on
 * each update until its timer finishes.
 */
namespace Blastrix;

/// <summary>One percentage that controls the look of several objects: a flash, a fade, the glow of a hot barrel.</summary>
public class PercentageEffectedObjectsDataset() : PercentageGroup(0)
{
    public List<FloatAnimatorPack> FloatAnimatorPacks = [];
    public List<RendererMaterialFloatMaterialPack> RendererMaterialFloatPacks = [];
    public List<RendererMaterialColorMaterialPack> RendererMaterialColorPacks = [];

    /// <summary>
    /// Read when the data set is initialised, so a pack added to a list later is not driven.
    /// </summary>
    protected override IEnumerable<IActivationPercentage> Packs =>
        [.. base.Packs, .. FloatAnimatorPacks, .. RendererMaterialFloatPacks, .. RendererMaterialColorPacks];
}

public class PercentageEffectedObjectsManifest : PercentageGroupManifest<PercentageEffectedObjectsDataset>;

/// <summary>Sets the objects to one percentage, or plays a curve once.</summary>
[Toolkit]
public class PercentageEffectedControlState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<PercentageEffectedObjectsDataset> _percentageEffected = new();
    [Authored] bool _animate;
    [Authored] float _value;
    [Authored] AnimationCurve _animationCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] Timer _durationTimer = new();

    protected override void OnEnter()
    {
        if (_animate)
        {
            // The timer is a field and keeps its progress, so without this a second entry would
            // begin with a finished timer.
            _durationTimer.Reset();
            RegisterUpdate(UpdateMode.Update, Animate);
        }
        else _percentageEffected.Required.Percentage = _value;
        base.OnEnter();
    }

    void Animate()
    {
        _durationTimer.Tick();
        _percentageEffected.Required.Percentage = _animationCurve.Evaluate(_durationTimer.Percentage);
        // Checked after the write, so the tick that finishes the timer still sets its value.
        if (!_durationTimer.IsFinished) return;
        UnregisterUpdate(UpdateMode.Update, Animate);
        FinishIfNot();
    }
}
