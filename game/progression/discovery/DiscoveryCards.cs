/*
 * Drives the cards of the discovery book, from the look they start with to the payout of their
 * reward. On begin, a card finds its index in the chapter, picks its look from the saved discovery
 * and collection records, and fills in icon and name. A click starts a short routine that pays the
 * reward, records the index and requests the obtained panel, while the change to the collected
 * look comes from the chapter's event. Subclasses add texts after the base has begun, and the
 * minimap variant also replaces the choice of look.
 */
namespace Blastrix;

/// <summary>One item in the discovery book: unknown, found with a reward to collect, or collected.</summary>
public class Actor_DiscoveryItemDisplay : Actor
{
    static readonly Wait _collectDelay = Wait.Seconds(0.15f);

    [Authored]
    DSGetter<DS_ItemDiscoveryGlobalPersistent> _mineDiscoveryGlobalPersistent = DSGetter<DS_ItemDiscoveryGlobalPersistent>.SingleGlobal();
    [Authored] DSGetter<DS_DiscoveryEventGlobalPersistent> _discoveryEventGlobalPersistent = new();
    [Authored] DSGetter<DS_DiscoveryEventGlobal> _discoveryEventGlobal = new();
    [Authored] DSVarGetter<string> _nameGetter = new();
    [Authored] AsyncEventField<ItemObtainShowRequest> _itemObtained = new();
    [Authored] StateField _running = StateField.Optional();
    [Authored] SceneObject _collectable, _collected, _notDiscovered;
    [Authored] Image[] _icons = [];
    [Authored] Label[] _nameTexts = [];
    [Authored] Button _collectButton;
    readonly RefVar<ItemKeyProvider> _itemKey = new();
    IconRequester_Images? _iconRequester;
    Routine? _collecting;
    /// <summary>
    /// Position of the item among the chapter's included items. The collected rewards are recorded
    /// by this index, so reordering a chapter's items would make existing records point to other
    /// items.
    /// </summary>
    int _selfIndex;

    /// <summary>
    /// Must be set before the card begins, because OnBegin derives the index, look, icon and name
    /// from it.
    /// </summary>
    public ItemKeyProvider Item { get => _itemKey.Value; set => _itemKey.Value = value; }

    protected bool IsDiscovered => _mineDiscoveryGlobalPersistent.Required.IsItemDiscovered(Item);
    protected bool IsCollected => Collected.CollectedItemRewardIndexes.Contains(_selfIndex);
    protected int RewardCount => Chapter.GetSingularRewardCount(_selfIndex);

    DS_DiscoveryEventGlobal Chapter => _discoveryEventGlobal.Required;
    DS_DiscoveryEventGlobalPersistent Collected => _discoveryEventGlobalPersistent.Required;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(_itemKey);
        _mineDiscoveryGlobalPersistent.GetDataSet(this);
        _discoveryEventGlobalPersistent.GetDataSet(this);
        _discoveryEventGlobal.GetDataSet(this);
        _running.InitializeIfNeedsInitialize(SOPool);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _selfIndex = Chapter.IncludedItems.KeyDictionary.Values.ToList().IndexOf(Item);
        // The reward may have been collected on another device whose discovery was not synced.
        if (IsCollected) _mineDiscoveryGlobalPersistent.Required.AddToDiscovered(Item);
        ActivateContainers();
        _iconRequester = new(_icons);
        _iconRequester.Request(Item);
        _nameGetter.GetDataSet(Item.GetDefaultKeeperItemContext());
        _nameTexts.Write(_nameGetter.Value);
        // The three additions from here on are undone in OnStop, so a card can be stopped and
        // begun again without handling an event twice.
        Collected.OnSingularRewardCollected += OnSingularRewardCollected;
        _collectButton.Clicked += OnCollectClicked;
        _running.State?.CheckoutEnter(this);
    }

    protected override void OnStop()
    {
        base.OnStop();
        // Stopping during the delay pays and records nothing, so the reward can still be collected
        // when the card next begins.
        StopRoutine(_collecting);
        _collectButton.Clicked -= OnCollectClicked;
        Collected.OnSingularRewardCollected -= OnSingularRewardCollected;
        _running.State?.CheckoutExit();
        _iconRequester?.Release();
        _iconRequester = null;
    }

    /// <summary>
    /// Discovery is tested before collection, so an undiscovered item looks unknown even if its
    /// reward is recorded as collected. That is why OnBegin adds a collected item to the discovered
    /// ones before it calls this.
    /// </summary>
    protected virtual void ActivateContainers() => Show(!IsDiscovered ? _notDiscovered : IsCollected ? _collected : _collectable);

    /// <summary>
    /// Exactly the given look is left active. Null matches none of the three, so it hides them all,
    /// which the minimap card uses to show its own look instead.
    /// </summary>
    protected void Show(SceneObject? look)
    {
        foreach (var candidate in new[] { _notDiscovered, _collectable, _collected }) candidate.SetActive(candidate == look);
    }

    /// <summary>
    /// The event reports every index of the chapter, so a card must pick out its own. Changing the
    /// look here rather than in Collect also covers a reward that another button collects.
    /// </summary>
    void OnSingularRewardCollected(int index)
    {
        if (index == _selfIndex) Show(_collected);
    }

    void OnCollectClicked()
    {
        // Removed at the first click, so that a second click during the delay cannot start a
        // second payout.
        _collectButton.Clicked -= OnCollectClicked;
        _collecting = StartRoutine(Collect());
    }

    IEnumerator Collect()
    {
        yield return _collectDelay;
        if (IsCollected) yield break; // "Collect all" has already paid it
        ItemKeyProviderCountPackArray reward = [new(Chapter.SingularDiscoveryRewardKey, RewardCount)];
        DefaultPlayerInventory.AddItem(reward.Counts, saveImmediately: true);
        Collected.AddCollectedItemRewardIndex(_selfIndex);
        Collected.SaveData(null);
        _itemObtained.Enqueue(new(reward, this, _collectButton, ItemObtainShowRequest.RewardHeader));
    }
}

/// <summary>The card of an ore.</summary>
public class Actor_DiscoveryItemDisplay_Mine : Actor_DiscoveryItemDisplay
{
    [Authored] Label[] _discoverRewardTexts = [];

    protected override void OnBegin()
    {
        base.OnBegin();
        _discoverRewardTexts.Write($"{RewardCount}");
    }
}

/// <summary>A card with a fourth look, for an item that the player has seen on the minimap but not dug out.</summary>
public class Actor_DiscoveryItemDisplay_MinimapContent : Actor_DiscoveryItemDisplay
{
    [Authored] SceneObject _foundButNotCollected;
    [Authored] protected Label[] _depthTargetTexts = [];
    [Authored] Label[] _foundDepthTexts = [];
    [Authored] Label[] _ageTexts = [];
    [Authored] Label[] _storyTexts = [];

    protected override void ActivateContainers()
    {
        // Discovery takes precedence over the minimap: an item that is both seen and discovered
        // falls through to the base class and shows as collectable or collected.
        var isOnlySeen = !IsDiscovered
            && DS_MiniMapGlobalPersistent.GlobalSingle.IsItemDiscovered(Item.MinimizedKey, considerAnyMap: false);
        _foundButNotCollected.SetActive(isOnlySeen);
        if (isOnlySeen) Show(null);
        else base.ActivateContainers();
    }

    protected static string InMeters(int depth) => $"In {depth * Metres.PerUnit} meters";

    /// <summary>
    /// Call it after the base OnBegin with the depth in stored units, since InMeters does the
    /// conversion. The age is text, so that a caller can add a magnitude to it.
    /// </summary>
    protected void ShowOrigin(int depth, string age)
    {
        _foundDepthTexts.Write(InMeters(depth));
        _ageTexts.Write($"{age} years old");
        _storyTexts.Write(Item.GetDataSet<DS_BrixObtainedItem>().Description);
    }
}

/// <summary>
/// Passes the age on as a plain number of years, so an age of 3000 reads "3000 years old". The
/// depth target shows the converted number with its unit in smaller type on a second line.
/// </summary>
public class Actor_DiscoveryItemDisplay_Artifact : Actor_DiscoveryItemDisplay_MinimapContent
{
    protected override void OnBegin()
    {
        base.OnBegin();
        var artifact = Item.GetDataSet<DS_ArtifactItem>();
        ShowOrigin(artifact.FoundDepth, $"{artifact.Age}");
        _depthTargetTexts.Write($"{artifact.FoundDepth * Metres.PerUnit}\n<size=#22><alpha=#88>Meter");
    }
}

/// <summary>
/// Fossil ages are stored in millions, so a FossilAge of 66 reads "66 million years old". The depth
/// target uses the same sentence as the found depth.
/// </summary>
public class Actor_DiscoveryItemDisplay_Fossil : Actor_DiscoveryItemDisplay_MinimapContent
{
    protected override void OnBegin()
    {
        base.OnBegin();
        var fossil = Item.GetDataSet<DS_FossilItem>();
        ShowOrigin(fossil.FoundDepth, $"{fossil.FossilAge} million");
        _depthTargetTexts.Write(InMeters(fossil.FoundDepth));
    }
}
