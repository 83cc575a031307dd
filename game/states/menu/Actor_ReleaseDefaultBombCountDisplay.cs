namespace Blastrix;

/// <summary>
/// Shows how many default bombs the next run has, with and without the extra ones. If there are several default bombs, a click opens the
/// selection.
/// </summary>
public class Actor_ReleaseDefaultBombCountDisplay : Actor, IBasicItemDisplay
{
    [Authored] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] Button _button;
    [Authored] GenericKey _defaultBombSelectionPanel;
    [Authored] GenericKey _infiniteBombBoost;
    [Authored] Transform _movementTarget;
    [Authored] Animator _animator;
    [Authored] Mono_ItemIcon _icon;
    [Authored] SceneObject _newDefaultBombNotification;
    [Authored] SceneObject _infiniteBombIcon;
    [Authored] Label[] _texts = [];
    /// <summary>
    /// Says below the count how many bombs are extra. Without it, "69/64" would look like a mistake, and "64/64" after a run like a loss.
    /// </summary>
    [Authored] Label? _extraText;
    readonly RefVar<ItemKeyProvider> _defaultBombCurrency = new();
    IPlayerDefaultBombService _defaultBombService = null!;
    /// <summary>Null until the unit has a default bomb.</summary>
    DS_DefaultBombProvider? _provider;
    BoostTypeData? _boost;
    Routine? _counting;
    /// <summary>Only shown if there is something to choose.</summary>
    Key _selectionKey;

    public IInventory Inventory => _inventory.Required;
    public Transform MovementTarget => _movementTarget;
    public Animator Animator => _animator;

    string CurrencyKey => _defaultBombCurrency.Value.Key;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _defaultBombCurrency.Value = DS_BlastrixCurrencyProvider.GlobalSingle.DefaultBomb;
        SetDataSet(_defaultBombCurrency);
        _selectionKey = _button.Key;
        _defaultBombService = GlobalServices.GetService<IPlayerDefaultBombService>();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _inventory.GetDataSet(this);
        Inventory.RegisterItemChange(CurrencyKey, OnCountChanged);
        _boost = DS_BlastrixBoostGlobal.GlobalSingle.GetBoostTypeDataByKey(_infiniteBombBoost);
        _boost?.OnBoostActiveStateChanged += OnBoostChanged;
        BRIXPlayerHelper_Blastrix.onPlayerBlastrixDefaultBombProviderChanged += OnProviderChanged;
        OnProviderChanged(null, BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBombProvider);
        GlobalDataSets.GetDataSet<DS_ItemFlyTransforms>().RegisterFlyTargetAsDisplay(CurrencyKey, this);
        _button.Clicked += OpenSelection;

        var unlocked = _defaultBombService.GetUnlockedDefaultBombProviders().ToList();
        var releases = GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>().ReleaseWithDefaultBombCount;
        _button.IsInteractable = unlocked.Count > 1;
        _button.Key = _button.IsInteractable ? _selectionKey : Key.None;
        _newDefaultBombNotification.SetActive(unlocked.Exists(other =>
            other != _defaultBombService.SelectedDefaultBombProvider && releases.GetValueOrDefault(other.MinimizedKey) == 0));
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        Inventory.UnregisterItemChange(CurrencyKey, OnCountChanged);
        _boost?.OnBoostActiveStateChanged -= OnBoostChanged;
        BRIXPlayerHelper_Blastrix.onPlayerBlastrixDefaultBombProviderChanged -= OnProviderChanged;
        Watch(null);
        if (GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>(out var targets)) targets.RemoveFlyTargetAsDisplay(CurrencyKey, this);
        _button.Clicked -= OpenSelection;
    }

    public void SetItemCountAnimated(ItemKeyProvider itemKey, int startCount, int endCount, float duration, float delay)
    {
        StopRoutine(_counting);
        _counting = StartRoutine(RunningNumber.Run(startCount, endCount, duration, delay, ShowCount, SetTexts));
    }

    public void FlyingItemReached() { }

    void OnProviderChanged(ItemKeyProvider? old, ItemKeyProvider? selected)
    {
        Watch(selected?.GetDataSet<DS_DefaultBombProvider>());
        if (selected is not null) _icon.Configure(selected, "Quiet");
        SetTexts();
    }

    void Watch(DS_DefaultBombProvider? next)
    {
        if (_provider is not null) Inventory.UnregisterItemChange(_provider.UsedBombKey.Key, OnCountChanged);
        _provider = next;
        if (_provider is not null) Inventory.RegisterItemChange(_provider.UsedBombKey.Key, OnCountChanged);
    }

    void OnCountChanged(string itemKey, int old, int now)
    {
        SetTexts();
        _animator.SetTrigger("Punch");
    }

    void OnBoostChanged(bool isActive) => SetTexts();

    void SetTexts()
    {
        var isInfinite = _boost is { IsActive: true };
        _infiniteBombIcon.SetActive(isInfinite);
        foreach (var label in _texts) label.sceneObject.SetActive(!isInfinite);
        _extraText?.sceneObject.SetActive(!isInfinite);
        ShowCount(Inventory.GetItemCount(CurrencyKey));
    }

    void ShowCount(int currency)
    {
        if (_provider is null) return;
        var bombs = Inventory.GetItemCount(_provider.UsedBombKey);
        long total = bombs + _provider.GetDefaultBombCurrencyConversion(currency);
        foreach (var label in _texts) label.Text = $"{total.FormatNumber()}/{bombs}";
        _extraText?.Text = total > bombs ? $"+{(total - bombs).FormatNumber()} extra, used first" : "";
    }

    void OpenSelection()
    {
        GlobalServices.GetService<IGameStateDependentPanelProvideService>()
            .PreparePanel(_defaultBombSelectionPanel, null, null, alsoOpen: true);
        _newDefaultBombNotification.SetActive(false);
    }
}
