namespace Blastrix;

/// <summary>A health bar that is animated when the health changes.</summary>
public class Actor_HealthBar : Actor_AttributeBar
{
    static readonly int IncreaseHash = Animator.IdOf("Increase"), DecreaseHash = Animator.IdOf("Decrease");

    [Authored] DSGetter<DS_HealthBar> _healthBar = new();
    /// <summary>The shortest time between two animations.</summary>
    [Authored] float _minTimeSpan = 0.25f;
    [Authored] float _delay = 0.5f;
    float _lastTriggeredTime;
    Routine? _routine;

    protected override void OnBegin()
    {
        base.OnBegin();
        var bar = _healthBar.GetDataSet(this)!;
        bar.OuterProgressor.SetValue(Attribute.CurrentPercentage, animated: false);
        bar.InnerProgressor.SetValue(Attribute.CurrentPercentage, animated: false);
        _lastTriggeredTime = Clock.Now;
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopRoutine(_routine);
    }

    protected override void OnAttributeChanged(IActor? actor, float oldValue, float newValue)
    {
        base.OnAttributeChanged(actor, oldValue, newValue);
        var bar = _healthBar.Required;
        if (oldValue != newValue && Clock.Now - _lastTriggeredTime > _minTimeSpan)
        {
            bar.Animator?.SetTrigger(oldValue < newValue ? IncreaseHash : DecreaseHash);
            _lastTriggeredTime = Clock.Now;
        }
        this.StartCleanRoutine(bar.Fill(new(oldValue, newValue, Attribute.CurrentMin, Attribute.CurrentMax), _delay), ref _routine);
    }
}

/// <summary>
/// A bar with two fills. The outer one follows the health at once, the inner one with a delay, which shows the size of the hit.
/// </summary>
public class DS_HealthBar : DS_InGameProgressBar
{
    public Progressor OuterProgressor;
    public Progressor InnerProgressor;
    public Animator? Animator;

    public IEnumerator Fill(AttributeChange change, float delay)
    {
        // The maximum is briefly 0 while the unit's attributes are recalculated.
        var share = change.MaxValue > 0 ? change.NewValue / change.MaxValue : 0;
        OuterProgressor.SetValue(share, animated: true);
        yield return Wait.Seconds(delay);
        InnerProgressor.SetValue(share, animated: true);
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<DS_InGameProgressBar>(context);
    }
}

public class MNF_HealthBar : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_HealthBar> _uiHealthbarDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _uiHealthbarDataset.InstallField(actor);
}
