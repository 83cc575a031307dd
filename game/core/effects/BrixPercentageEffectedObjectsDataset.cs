namespace Blastrix;

/// <summary>A group of objects that look active (1) or inactive (0) together, and can fade between the two.</summary>
public class BrixPercentageEffectedObjectsDataset() : PercentageGroup(1)
{
    /// <summary>Fades per second.</summary>
    public float DoSpeed = 1;
    int _fadeDirection;

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        StopFade();
    }

    public void Activate() => Percentage = 1;
    public void DeActivate() => Percentage = 0;
    public void DoActivate() => FadeTo(1);
    public void DoDeActivate() => FadeTo(0);

    // Do this even if the value is already right: a fade to the other value may have started in this frame without having moved yet.
    void FadeTo(float goal)
    {
        StopFade();
        if (Percentage == goal) return;
        _fadeDirection = goal == 1 ? 1 : -1;
        StaticUpdater.onUpdate += Fade;
    }

    void Fade()
    {
        if (_fadeDirection > 0 ? Percentage < 1 : Percentage > 0)
        {
            Percentage += _fadeDirection * Clock.Delta * DoSpeed;
            return;
        }
        Percentage = _fadeDirection > 0 ? 1 : 0;
        StopFade();
    }

    void StopFade() => StaticUpdater.onUpdate -= Fade;
}

public class BrixPercentageEffectedObjectsManifest : PercentageGroupManifest<BrixPercentageEffectedObjectsDataset>;

/// <summary>Shows a group as active or inactive on entry, on exit, or both.</summary>
public class ActivatePercentageEffectedObjects : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BrixPercentageEffectedObjectsDataset> _coloredObjects = new();
    [Authored] bool _onEnter = true;
    [Authored] bool _onEnterIsActive;
    [Authored] bool _onExit;
    [Authored] bool _onExitIsActive;
    [Authored] bool _isAnimated;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_onEnter) Apply(_onEnterIsActive);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_onExit) Apply(_onExitIsActive);
    }

    void Apply(bool isActive)
    {
        var group = _coloredObjects.Required;
        if (!_isAnimated) group.Percentage = isActive ? 1 : 0;
        else if (isActive) group.DoActivate();
        else group.DoDeActivate();
    }
}
