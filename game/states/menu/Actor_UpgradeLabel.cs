namespace Blastrix;

/// <summary>
/// The button that opens the upgrade panel. It is visible while upgrades are possible, and colored while one can be paid.
/// </summary>
public class Actor_UpgradeLabel : Actor
{
    const float FirstDelay = 0.75f, ScaleSeconds = 0.25f, ClickSeconds = 0.2f;

    [Authored] DSGetter<DS_BlastrixUpgradeLogic> _upgradeLogic = DSGetter<DS_BlastrixUpgradeLogic>.SingleGlobal();
    [Authored] UsableActorDataSet _usedDataSet = new() { SetParentToUser = false };
    [Authored] RelationDataSet _relationData = new();
    [Authored] DS_MenuUpgradeButton _menuUpgradeButton = new();
    [Authored] GenericKey _upgradePanelKey;
    [Authored] SceneObject _resting, _payable;
    ItemKeyProvider _powerUpgradeKey = null!;
    bool _isFirstTimeScaleIn = true;
    Routine? _opening;

    DS_BlastrixUpgradeLogic Logic => _upgradeLogic.Required;
    Transform Label => _menuUpgradeButton.UpgradeLabel.transform;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _upgradeLogic.GetDataSet(this);
        SetDataSet(_usedDataSet);
        SetDataSet(_relationData);
        SetDataSet(_menuUpgradeButton);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _powerUpgradeKey = DS_BlastrixAttributes.GlobalSingle.GetAttribute(BlastrixAttributeType.Power)!;
        _menuUpgradeButton.UpgradeButton.Clicked += OnClicked;
        StartRoutine(ScaleInLater());
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        Logic.onUpgradeLabelActiveChanged -= OnLabelActiveChanged;
        Logic.onHasUpgradeLabelNotificationChanged -= OnNotificationChanged;
        Logic.onCanPayUpgradeChanged -= OnCanPayChanged;
        _menuUpgradeButton.UpgradeButton.Clicked -= OnClicked;
        Hide();
    }

    IEnumerator ScaleInLater()
    {
        if (_isFirstTimeScaleIn)
        {
            _isFirstTimeScaleIn = false;
            Hide();
            yield return Wait.Seconds(FirstDelay);
        }
        else
        {
            for (var i = 0; i < 3; i++) yield return Wait.Frame; // wait until a camera that was just requested has started to blend in
            if (Objects.FindAll<CameraRig>().Any(rig => rig is { sceneObject.Tag: "UnBoundedCamera", IsBlending: true }))
                yield return Wait.Seconds(FirstDelay / 2);
        }

        OnLabelActiveChanged(Logic.UpgradeLabelActive);
        OnNotificationChanged(Logic.HasUpgradeLabelNotification);
        OnCanPayChanged(Logic.CanPayUpgrade);
        Logic.onUpgradeLabelActiveChanged += OnLabelActiveChanged;
        Logic.onHasUpgradeLabelNotificationChanged += OnNotificationChanged;
        Logic.onCanPayUpgradeChanged += OnCanPayChanged;
    }

    void Hide()
    {
        Tweens.Kill(Label);
        Label.LocalScale = Vector3.Zero;
        _menuUpgradeButton.UpgradeLabelNotification.SetActive(false);
    }

    void OnLabelActiveChanged(bool isActive)
    {
        Label.sceneObject.SetActive(isActive);
        Tweens.Kill(Label);
        if (isActive) Label.ScaleTo(1, ScaleSeconds).Eased(Ease.OutBack);
        else Label.LocalScale = Vector3.Zero;
    }

    void OnCanPayChanged(bool canPay)
    {
        _resting.SetActive(!canPay);
        _payable.SetActive(canPay);
    }

    void OnNotificationChanged(bool has)
    {
        var needsPower = Logic.UpgradeNotificationAttributeList.Contains(_powerUpgradeKey);
        _menuUpgradeButton.UpgradeLabelNotification.SetActive(has);
        _menuUpgradeButton.UpgradeLabelNotification_Power.SetActive(needsPower);
        _menuUpgradeButton.UpgradeLabelNotification_Attention.SetActive(!needsPower);
    }

    void OnClicked()
    {
        if (Logic.UpgradeLabelActive) this.StartCleanRoutine(OpenAfterClick(), ref _opening);
    }

    // A routine, so that it is stopped with the actor. Otherwise the panel could open over a run that was started in the meantime.
    IEnumerator OpenAfterClick()
    {
        _menuUpgradeButton.UpgradeLabelAnimator.SetTrigger("Click");
        yield return Wait.Seconds(ClickSeconds);
        ToggleableRequestProvider.OpenToggleable(_upgradePanelKey);
    }
}

/// <summary>The parts of the upgrade button.</summary>
public class DS_MenuUpgradeButton : DataSet
{
    public SceneObject UpgradeLabel;
    public SceneObject UpgradeLabelNotification;
    public SceneObject UpgradeLabelNotification_Attention;
    /// <summary>Replaces the normal badge when more Power is needed.</summary>
    public SceneObject UpgradeLabelNotification_Power;
    public Animator UpgradeLabelAnimator;
    public Button UpgradeButton;
}

[Toolkit]
public class MNF_MenuUpgradeButton : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MenuUpgradeButton> _releasePanel = new();

    public override void OnInstallManifestData(IActor? actor) => _releasePanel.InstallField(actor);
}
