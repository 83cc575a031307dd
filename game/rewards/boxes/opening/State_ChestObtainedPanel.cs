namespace Blastrix;

/// <summary>
/// Opens the panel's boxes with a click, and then shows their contents one by one, each until the next click. The contents are saved before
/// they are shown.
/// </summary>
public class State_ChestObtainedPanel : ObtainedItemDisplaysState
{
    const int MinScrolledItems = 4;
    const string PromptTrigger = "ShowOpen";
    static readonly Vector2 _chestPosition = new(0, 650);

    [Authored, Resolved] DSGetter<DS_ChestObtainedPanel> _chestObtainedPanel = new();
    [Authored, Resolved] DSGetter<IInventory> _chestContainedInventory = DSGetter<IInventory>.SingleGlobal();
    /// <summary>The display for all items that don't define their own.</summary>
    [Authored] SceneObject _defaultChestDisplay;
    DS_ItemBox _chestItem = null!;
    bool _isOpened, _isContinueSpawnClicked;

    public DS_ChestObtainedPanel ChestObtainedPanel => _chestObtainedPanel.Required;
    public IActor? ChestInstance { get => ChestObtainedPanel.ChestInstance; set => ChestObtainedPanel.ChestInstance = value; }
    public ItemKeyProvider? SpawnedChestKey => ChestObtainedPanel.SpawnedChestKey;
    public Animator ChestOpenAvailableAnimator => Panel.ObtainedPerItemPanel;
    protected override SceneObject DefaultDisplay => _defaultChestDisplay;
    IInventory Inventory => _chestContainedInventory.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _isOpened = false;
        Panel.ObtainedPerItemClaimButton.Clicked += ContinueButtonClicked;
        ChestOpenAvailableAnimator.sceneObject.SetActive(true);
        if (SpawnedChestKey is { } box) SpawnChest(box);
    }

    protected override void OnExit()
    {
        base.OnExit();
        ChestInstance = null;
        Panel.GivenItems.Clear();
        Panel.TotalGivenItems.Clear();
        Panel.ObtainedPerItemClaimButton.Clicked -= ContinueButtonClicked;
    }

    protected override void Request(IObtainedItem item) => item.RequestSingleDisplayedBlueprint(PanelRequestID, this, OnBlueprintPrepared);
    protected override void Release(IObtainedItem item) => item.ReleaseSingleDisplayedBlueprint(this, OnBlueprintPrepared);

    void SpawnChest(ItemKeyProvider box)
    {
        _chestItem = box.GetDataSet<DS_ItemBox>();
        StartDisplay(_chestItem.ChestDisplayBlueprint!, "Chest", OnChestInstanceSpawned);
        ChestOpenAvailableAnimator.SetTrigger(PromptTrigger);
    }

    void OnChestInstanceSpawned(IActor chest)
    {
        ChestInstance = chest;
        chest.transform.SetParent(ChestObtainedPanel.ChestSpawnPosition);
        chest.transform.ResetLocalValues();
        ((RectTransform)chest.transform).AnchoredPosition = _chestPosition;
        chest.GetDataSet<IVar<ItemKeyProvider>>().Value = SpawnedChestKey!;
    }

    public void ContinueButtonClicked()
    {
        if (_isOpened) _isContinueSpawnClicked = true;
        else OpenChest();
    }

    void OpenChest()
    {
        if (ChestInstance is null) Log.Error("Chest Instance is null!", this);
        else if (SpawnedChestKey is not { } box) Log.Error("Spawned Chest Key is null!", this);
        else
        {
            _isOpened = true;
            var opened = 0;
            while (opened < ChestObtainedPanel.ConsumedChestCount && TryOpenOne(box)) opened++;
            Inventory.SaveData(null);
            StartRoutine(OpenChestRoutine(ChestInstance.GetService<ChestDisplayService>()));
        }
    }

    // Choose the contents first, so that the box and the key are only used if there are any.
    bool TryOpenOne(ItemKeyProvider box)
    {
        if (!Inventory.HoldsBoxAndKey(box))
        {
            if (Inventory.GetItemCount(box) > 0) Log.Info("Not enough key items to open the chest.");
            return false;
        }
        var contents = _chestItem.GetGivenItemPack();
        if (contents.Count == 0) return false;

        if (_chestItem.LockType == ChestLockType.KeyItem) Inventory.RemoveItem(_chestItem.KeyItemLock!.Key, 1, false);
        // Remove the time first, because the shelf updates its slots as soon as the count changes.
        if (_chestItem.LockType == ChestLockType.Timed)
        {
            // If another copy was opened since the click, the index can be too high. A time that is left over would count for the next box.
            var latest = Inventory.GetItemCount(box) - 1;
            DS_ItemBoxGlobalPersistent.GlobalSingle.RemoveTimedItemBoxOpenTime(box,
                Math.Min(ChestObtainedPanel.CopyIndex ?? latest, latest));
        }
        Inventory.RemoveItem(box.Key, 1, false);

        ItemBoxOpenEvent.CreateAndSend(box, 1, contents);
        foreach (var pack in contents)
        {
            var count = pack.Count; // a random count changes each time it is read
            Inventory.AddItem(pack.ItemKey.Key, count, false);
            Panel.GivenItems.AddUnique(pack.ItemKey, count);
        }
        return true;
    }

    IEnumerator OpenChestRoutine(ChestDisplayService chest)
    {
        // Load the displays first, so that all of them are ready when the box's animation releases their item.
        var packs = Panel.GivenItems.ToArray();
        yield return PrepareAllBlueprints(packs);
        foreach (var pack in packs)
        {
            chest.OpenChest();
            ChestOpenAvailableAnimator.SetTrigger(PromptTrigger);
            var display = StartDisplay(pack, "ObtainedItem", OnObtainedItemSpawned);
            while (!_isContinueSpawnClicked) yield return Wait.Frame;
            _isContinueSpawnClicked = false;
            if (display is not null) RemoveDisplay(display);
        }
        HandOverToSummary();
        CloseChest(chest);
    }

    void OnObtainedItemSpawned(ItemKeyProviderCountPack item, IActor instance)
    {
        Fill(instance, item, Panel.ObtainedItemSpawn);
        instance.GetDataSet<DS_ObtainedItemDisplay>().SpawnRequestID = PanelRequestID;
    }

    void HandOverToSummary()
    {
        var view = ChestObtainedPanel;
        Panel.TotalGivenItems.AddRange(Panel.GivenItems);
        var scrolls = Panel.TotalGivenItems.Count >= MinScrolledItems;
        view.TogetherSpawn_Scroll.sceneObject.SetActive(scrolls);
        view.TogetherSpawn_Static.sceneObject.SetActive(!scrolls);
        Panel.ObtainedItemTogetherSpawn = scrolls ? view.TogetherSpawn_Scroll : view.TogetherSpawn_Static;
        Panel.GivenItemLoopCompleted?.Invoke(Panel.GivenItems);
        Panel.GivenItems.Clear();
    }

    void CloseChest(ChestDisplayService chest)
    {
        ReleaseBlueprints();
        chest.CloseChest();
        ChestOpenAvailableAnimator.sceneObject.SetActive(false);
        Panel.ObtainedItemsSingularShowFinished?.Invoke();
    }
}

public class DS_ChestObtainedPanel : DataSet
{
    public Transform ChestSpawnPosition;
    public Label HeaderText;
    public Transform TogetherSpawn_Scroll;
    public Transform TogetherSpawn_Static;

    public IActor? ChestInstance { get; set; }
    public ItemKeyProvider? SpawnedChestKey { get; set; }
    /// <summary>The number of boxes that an opening uses.</summary>
    public int ConsumedChestCount { get; set; }
    /// <summary>The index of the timed box to open; null for the latest one.</summary>
    public int? CopyIndex { get; set; }
}

public class MNF_ChestObtainedPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ChestObtainedPanel> _chestObtained = new();

    public override void OnInstallManifestData(IActor? actor) => _chestObtained.InstallField(actor);
}
