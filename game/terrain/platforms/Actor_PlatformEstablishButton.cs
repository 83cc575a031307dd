namespace Blastrix;

/// <summary>The one button that all platforms share.</summary>
public interface IPlatformEstablishButtonController
{
    event Action OnEstablishRequested;

    void Show(ItemKeyProvider platformKey, Transform requestTransform);
    void Hide();
}

public class Actor_PlatformEstablishButton : WorldButtonActor<IPlatformEstablishButtonController>, IPlatformEstablishButtonController
{
    [Authored] SceneObject _free, _notFree;
    [Authored] Label _buildText;
    [Authored] Label _priceText;
    ItemKeyProvider _lastPlatformKey = null!;

    public event Action? OnEstablishRequested;

    BuyAbleItemDataset Price => _lastPlatformKey.GetDataSet<BuyAbleItemDataset>();
    bool IsFree => Price.GetBuyCostPack(0).Count == 0 || _lastPlatformKey.GetCountInDefaultInventory() > 0;
    bool IsAffordable => IsFree || Price.IsAffordAble(GlobalDataSets.GetDataSet<IInventory>(), 0);

    protected override void OnStop()
    {
        base.OnStop();
        Hide();
        OnEstablishRequested = null;
    }

    public void Show(ItemKeyProvider platformKey, Transform requestTransform)
    {
        _lastPlatformKey = platformKey;
        if (!FollowingButton.IsActive) DefaultPlayerInventory.onItemChanged += OnItemChanged;
        FollowingButton.Activate(requestTransform);
        _buildText.Text = IsFree ? "REBASE" : "REPAIR";
        _free.SetActive(IsFree);
        _notFree.SetActive(!IsFree);
        if (!IsFree) _priceText.Text = Price.GetBuyCostPack(0)[0].Count.ToString();
        _button.IsInteractable = IsAffordable;
    }

    public void Hide()
    {
        if (_lastPlatformKey is null) return;
        DefaultPlayerInventory.onItemChanged -= OnItemChanged;
        FollowingButton.Deactivate();
    }

    protected override void OnPressed()
    {
        if (IsAffordable) OnEstablishRequested?.Invoke();
    }

    void OnItemChanged(string key, int count) => _button.IsInteractable = IsAffordable;
}

/// <summary>Shows the button while the unit is on the platform, and sends the request on click. Hidden during a pipe ride.</summary>
public class State_RebasePlatformEstablishButtonRequest : State_RebasePlatformBase
{
    [Authored, Resolved] DSGetter<DS_TerrainSection> _terrainSection = new(DataSetInstallType.Single, DataSetAddressType.ContextOrUsers);
    [Authored, Resolved] DSGetter<DS_TerrainSectionsControl> _sectionsControl = DSGetter<DS_TerrainSectionsControl>.SingleGlobal();
    [Authored] EventField<PlatformEstablishRequestArgs> _establishRequested = new();
    IPlatformEstablishButtonController? _establishButton;

    protected override void OnEnter()
    {
        base.OnEnter();
        var section = _terrainSection.Required;
        section.onPlayerInsideBaseZoneChanged += OnBaseZoneChanged;
        UntilExit(() => section.onPlayerInsideBaseZoneChanged -= OnBaseZoneChanged);
        var sections = _sectionsControl.Required;
        sections.onIsTravelingChanged += OnTravelingChanged;
        UntilExit(() => sections.onIsTravelingChanged -= OnTravelingChanged);
        DataSetRegistry<IPlatformEstablishButtonController>.RegisterDataChanged(OnButtonChanged);
        UntilExit(() => DataSetRegistry<IPlatformEstablishButtonController>.UnRegisterDataChanged(OnButtonChanged));
        UntilExit(HideButton);
        UpdateButton();
    }

    void OnBaseZoneChanged(IActor section, bool isInside) => UpdateButton();
    void OnTravelingChanged(bool isTraveling) => UpdateButton();
    void OnButtonChanged(DataChangeArgs<IPlatformEstablishButtonController> change) => UpdateButton();

    void UpdateButton()
    {
        HideButton();
        if (!_terrainSection.Required.IsPlayerInsideBaseZone || _sectionsControl.Required.IsTraveling) return;
        if (!GlobalDataSets.TryGetDataSet(out _establishButton)) return;
        _establishButton.Show(PlatformKey, transform);
        _establishButton.OnEstablishRequested += OnPressed;
    }

    void OnPressed()
    {
        HideButton();
        _establishRequested.Raise(Actor, new() { RequestedKey = PlatformKey });
    }

    void HideButton()
    {
        _establishButton?.OnEstablishRequested -= OnPressed;
        _establishButton.OrNull()?.Hide();
        _establishButton = null;
    }
}
