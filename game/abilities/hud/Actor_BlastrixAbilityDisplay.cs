namespace Blastrix;

/// <summary>A running ability button. All of them are in a global list, so that tutorials can point at one.</summary>
public interface IBlastrixAbilityDisplay
{
    /// <summary>Raised with the button, just before its ability is used.</summary>
    event Action<IActor> OnAbilityUsed;
    ItemKeyProvider AbilityKey { get; }
    Button SkillButton { get; }
}

/// <summary>
/// The button of an ability: shows whether the ability is locked, cooling down, ready, active or forbidden here, and uses it on click.
/// </summary>
public class Actor_BlastrixAbilityDisplay : Actor, IBlastrixAbilityDisplay
{
    static readonly Wait OneSecond = Wait.Seconds(1);

    [Authored] DSGetter<DS_BlastrixAbilityDisplay> _skillDisplay = new();
    [Authored] DSGetter<IAbilityUserService> _abilityUser = new();
    IVar<ItemKeyProvider> _itemKeyDataset = null!;
    DS_AbilityForbiddenZones _abilityForbiddenZones = null!;
    ItemLock? _watchedLock;

    public event Action<IActor>? OnAbilityUsed;

    public ItemKeyProvider AbilityKey => _itemKeyDataset.Value;
    public DS_BlastrixAbilityDisplay BlastrixAbilityDisplay => _skillDisplay.Required;
    public Button SkillButton => BlastrixAbilityDisplay.SkillButton;
    /// <summary>Null while the unit has no actor for the ability.</summary>
    public IBlastrixAbility? BlastrixAbilityActor =>
        _abilityUser.Data is { } user && user.TryGetAbility(AbilityKey, out var ability) ? ability : null;

    protected bool IsUnlocked => LockedItem.IsUnlocked;
    DS_LockedItem LockedItem => AbilityKey.GetDataSet<DS_LockedItem>();
    bool IsAllowedHere =>
        _abilityForbiddenZones.IsCapableOfUsingAbility(_abilityUser.Required.Actor.MovementTransform.Position.XY(), AbilityKey);
    static ListDataSet<IBlastrixAbilityDisplay> RunningButtons => GlobalDataSets.GetOrAddDataset<ListDataSet<IBlastrixAbilityDisplay>>();

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _skillDisplay.GetDataSet(this);
        ShareDataSet<IBlastrixAbilityDisplay>(this);
        _itemKeyDataset = this.GetVariable<ItemKeyProvider>();
        _abilityForbiddenZones = GlobalDataSets.GetOrAddDataset<DS_AbilityForbiddenZones>();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        RunningButtons.Add(this);
        _abilityUser.GetDataSet(this);
        _watchedLock = IsUnlocked ? null : LockedItem.Lock;
        _watchedLock?.OnCompletedFirstTime += OnUnlocked;
        Refresh();
        SkillButton.Clicked += OnSkillButton;
    }

    protected override void OnStop()
    {
        base.OnStop();
        GlobalDataSets.TryGetDataSet<ListDataSet<IBlastrixAbilityDisplay>>()?.Remove(this);
        _watchedLock?.OnCompletedFirstTime -= OnUnlocked;
        SkillButton.Clicked -= OnSkillButton;
        StopAllRoutines();
    }

    // Disabling the HUD stops the routines, so restart them.
    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        if (IsRunning) EvaluateDisplay();
    }

    protected virtual void OnSkillButton()
    {
        if (!IsAllowedHere || !_abilityUser.Required.TryUseAbility(AbilityKey, OnBeforeUse)) return;
        DS_PlayerAbilityLogic.GlobalSingle.RemoveAbilityNotification(AbilityKey);
        Refresh();
    }

    protected virtual void OnBeforeUse() => OnAbilityUsed?.Invoke(this);

    /// <summary>Evaluates the display, unless the button is stopped or hidden.</summary>
    protected void Refresh()
    {
        if (IsRunning && IsActiveAndEnabled) EvaluateDisplay();
    }

    protected virtual void EvaluateDisplay()
    {
        StopAllRoutines();
        var display = BlastrixAbilityDisplay;
        var ability = IsUnlocked ? BlastrixAbilityActor : null;
        var isCoolingDown = ability is { RemainingCooldown: > 0 };
        display.Show(ability is null ? display.Locked : isCoolingDown ? display.OnCooldown : display.ReadyToUse);
        display.SetUsable(false);
        display.AbilityActiveOutline.SetActive(ability is { IsAbilityActive: true });
        if (ability is null) return;
        StartRoutine(isCoolingDown ? SkillCooldownRoutine() : AbilityForbiddenRoutine());
        if (ability.IsAbilityActive) StartRoutine(AbilityActiveRoutine());
    }

    void OnUnlocked(string key)
    {
        if (IsActiveAndEnabled) StartRoutine(RefreshNextFrame());
    }

    // The unit gets the unlock event too, perhaps after this button, and spawns the ability only then. So wait a frame.
    IEnumerator RefreshNextFrame()
    {
        yield return Wait.Frame;
        Refresh();
    }

    IEnumerator SkillCooldownRoutine()
    {
        var shownSeconds = -1;
        while (BlastrixAbilityActor is { RemainingCooldown: > 0 and var remaining } ability)
        {
            var seconds = (int)MathF.Ceiling(remaining);
            if (seconds != shownSeconds) BlastrixAbilityDisplay.RemainingTimeTexts.Write($"{seconds}");
            shownSeconds = seconds;
            BlastrixAbilityDisplay.CooldownProgressor.SetValue(1 - remaining / ability.Cooldown, animated: false);
            yield return Wait.Frame;
        }
        Refresh();
    }

    IEnumerator AbilityForbiddenRoutine()
    {
        // The cooldown can start again, for example when the unit leaves an area that shortened it.
        while (BlastrixAbilityActor is { RemainingCooldown: <= 0 })
        {
            BlastrixAbilityDisplay.SetUsable(IsAllowedHere);
            yield return OneSecond;
        }
        Refresh();
    }

    IEnumerator AbilityActiveRoutine()
    {
        while (BlastrixAbilityActor is { IsAbilityActive: true }) yield return Wait.Frame;
        Refresh();
    }
}

/// <summary>The parts of an ability button.</summary>
public class DS_BlastrixAbilityDisplay : DataSet
{
    public SceneObject[] OnCooldown = [], ReadyToUse = [], Locked = [];
    public WidgetEffect[] UsageUnAvailableEffects = [];
    public SceneObject AbilityActiveOutline;
    public Progressor CooldownProgressor;
    public Button SkillButton;
    public Label[] RemainingTimeTexts = [];

    /// <summary>Shows one of the three groups and hides the others; null hides all.</summary>
    public void Show(SceneObject[]? shown)
    {
        foreach (var group in (ReadOnlySpan<SceneObject[]>)[OnCooldown, ReadyToUse, Locked])
            foreach (var part in group) part.SetActive(group == shown);
    }

    public void SetUsable(bool isUsable)
    {
        SkillButton.IsInteractable = isUsable;
        foreach (var effect in UsageUnAvailableEffects) effect.enabled = !isUsable;
    }
}

public class MNF_BlastrixAbilityDisplay : MBDataSetManifest
{
    [Inlined] public DSInstaller<DS_BlastrixAbilityDisplay> SkillDisplay = new();

    public override void OnInstallManifestData(IActor? actor) => SkillDisplay.InstallField(actor);
}
