namespace Blastrix;

/// <summary>The panel of the two clubs, with a tab for each.</summary>
public class Panel_Subscriptions : QAToggleableActor
{
    /// <summary>In canvas units.</summary>
    const float SwipeThreshold = 50;

    [Authored, Inlined] DS_PanelSubscriptions _panel = new();
    IAPControlService _iapControlService = null!;
    float _swipeStartX;

    public DS_PanelSubscriptions Panel => _panel;
    public ItemKeyProvider? ActiveTabKey { get => _panel.ActiveTabKey; set => _panel.ActiveTabKey = value; }
    public ItemKeyProvider EliteTabKey => Elite.GetVariable<ItemKeyProvider>().Value;
    public ItemKeyProvider VIPTabKey => VIP.GetVariable<ItemKeyProvider>().Value;

    Actor_SubscriptionPanelTab Elite => _panel.EliteSubscriptionTabActor;
    Actor_SubscriptionPanelTab VIP => _panel.VIPSubscriptionTabActor;
    bool IsEliteOpen => ActiveTabKey == EliteTabKey;
    bool IsMember => _iapControlService.IsSubscriptionActive(EliteTabKey.Key) || _iapControlService.IsSubscriptionActive(VIPTabKey.Key);

    protected override void InstallOwnData()
    {
        base.InstallOwnData();
        SetDataSet(_panel);
    }

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _iapControlService = GlobalDataSets.GetDataSet<IAPControlService>();
        foreach (var tab in (Actor_SubscriptionPanelTab[])[Elite, VIP])
        {
            tab.UserActor = this;
            tab.InitializeIfNot();
        }
    }

    protected override void OnBegin()
    {
        ActiveTabKey ??= EliteTabKey;
        _toggleableData.onBeginOpening += OnBeginOpening;
        _toggleableData.onBeginClosing += OnBeginClosing;
        base.OnBegin();
    }

    protected override void OnStop()
    {
        base.OnStop();
        _toggleableData.onBeginOpening -= OnBeginOpening;
        _toggleableData.onBeginClosing -= OnBeginClosing;
        OnBeginClosing(_toggleableData);
    }

    void OnBeginOpening(DS_IToggleable panel)
    {
        Elite.BeginIfNot();
        VIP.BeginIfNot();
        if (IsEliteOpen)
        {
            Elite.AppearImmediate();
            VIP.DisappearImmediate(toLeft: false);
        }
        else
        {
            Elite.DisappearImmediate(toLeft: true);
            VIP.AppearImmediate();
        }
        _panel.PanelIndicator.IsActive = !IsEliteOpen;
        _panel.PanelIndicator.sceneObject.SetActive(!IsMember);
        _panel.SwipeArea.sceneObject.SetActive(!IsMember);

        _panel.onActiveTabKeyChanged += OnActiveTabKeyChanged;
        _panel.SwipeArea.onPointerDown += OnSwipeAreaPointerDown;
        _panel.EliteButton.Clicked += OpenElite;
        _panel.VIPButton.Clicked += OpenVIP;
        _iapControlService.OnAnyPurchaseCompleted += OnAnyPurchaseCompleted;
    }

    void OnBeginClosing(DS_IToggleable panel)
    {
        _panel.onActiveTabKeyChanged -= OnActiveTabKeyChanged;
        _panel.SwipeArea.onPointerDown -= OnSwipeAreaPointerDown;
        _panel.SwipeArea.onPointerUp -= OnSwipeAreaPointerUp;
        _panel.EliteButton.Clicked -= OpenElite;
        _panel.VIPButton.Clicked -= OpenVIP;
        _iapControlService.OnAnyPurchaseCompleted -= OnAnyPurchaseCompleted;
        Elite.StopIfNot();
        VIP.StopIfNot();
    }

    void OnAnyPurchaseCompleted(IAPCompleteArgs purchase) => _panel.PanelIndicator.sceneObject.SetActive(!IsMember);

    void OnSwipeAreaPointerDown(PointerEvent pointer)
    {
        _swipeStartX = pointer.Position.X;
        _panel.SwipeArea.onPointerUp -= OnSwipeAreaPointerUp;
        _panel.SwipeArea.onPointerUp += OnSwipeAreaPointerUp;
    }

    void OnSwipeAreaPointerUp(PointerEvent? pointer)
    {
        _panel.SwipeArea.onPointerUp -= OnSwipeAreaPointerUp;
        if (pointer is null) return; // the release was lost
        var way = pointer.Position.X - _swipeStartX;
        if (way >= SwipeThreshold) OpenElite();
        else if (way <= -SwipeThreshold) OpenVIP();
    }

    void OpenElite() => Open(EliteTabKey);
    void OpenVIP() => Open(VIPTabKey);

    void Open(ItemKeyProvider tabKey)
    {
        _panel.PanelIndicator.IsActive = tabKey == VIPTabKey;
        ActiveTabKey = tabKey;
    }

    void OnActiveTabKeyChanged(ItemKeyProvider? old, ItemKeyProvider? now)
    {
        if (now == EliteTabKey)
        {
            Elite.Appear();
            VIP.Disappear(toLeft: false);
        }
        else if (now == VIPTabKey)
        {
            Elite.Disappear(toLeft: true);
            VIP.Appear();
        }
    }
}

/// <summary>The parts of the clubs' panel, and which tab is open.</summary>
public class DS_PanelSubscriptions : DataSet
{
    public Actor_SubscriptionPanelTab EliteSubscriptionTabActor, VIPSubscriptionTabActor;
    public PointerDownUpBehaviour SwipeArea;
    /// <summary>Active while the VIP tab is open.</summary>
    public BlastrixSwitchButtonAnimation PanelIndicator;
    /// <summary>The buttons on the indicator that open the tabs.</summary>
    public Button EliteButton, VIPButton;
    ItemKeyProvider? _activeTabKey;

    /// <summary>Raised with the old and the new key.</summary>
    public event Action<ItemKeyProvider?, ItemKeyProvider?>? onActiveTabKeyChanged;

    /// <summary>The subscription item of the open tab.</summary>
    public ItemKeyProvider? ActiveTabKey
    {
        get => _activeTabKey;
        set
        {
            if (_activeTabKey == value) return;
            var old = _activeTabKey;
            _activeTabKey = value;
            onActiveTabKeyChanged?.Invoke(old, value);
        }
    }
}
