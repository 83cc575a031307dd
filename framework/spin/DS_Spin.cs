namespace Norvane;

/// <summary>The settings of a spin machine, and its current spin.</summary>
public class DS_Spin : DataSet
{
    /// <summary>
    /// What the machine shows while it has no <see cref="SpinItemFrequencyMap"/>. The weights are variables of the items.
    /// </summary>
    public ItemRepresentationList? SpinIncludedItems;
    /// <summary>How far the reels have moved at each moment of a spin, from 0 to 1.</summary>
    public AnimationCurve SpinMovementCurve = new();
    /// <summary>In seconds. The reels of one spin take between 0.7 and 1.3 times as long.</summary>
    public float SpinMovementDuration = 2;
    /// <summary>How many times the whole window is filled with new prizes during a spin.</summary>
    public int SpinCount = 8;
    public bool AlwaysFillFrame = true;
    /// <summary>Multiplies the counts that the prizes give.</summary>
    public float SpinItemCountMultiplier = 1;
    bool _isSpinning, _isCollecting, _readyToSpin;

    /// <summary>Raised once a spin is decided and before the reels move. Listeners may replace prizes.</summary>
    public event Action<Dictionary<int, List<FrameGridInfo>>>? onSpinDataFilled;
    public event Action<IActor, bool>? onIsSpinningChanged;
    public event Action<IActor, bool>? onIsCollectingChanged;
    public event Action<IActor, bool>? onReadyToSpinChanged;
    /// <summary>Raised for each reel that stops.</summary>
    public event Action? onColumnSpinningEnded;

    /// <summary>The weight of each prize.</summary>
    public Dictionary<ItemKeyProvider, int>? SpinItemFrequencyMap { get; set; }
    /// <summary>The cells of the current spin by column, from the bottom up; null between spins.</summary>
    public Dictionary<int, List<FrameGridInfo>>? SpinData { get; set; }
    /// <summary>How far each reel has moved, and how far in its last step.</summary>
    public Dictionary<int, (float Movement, float Delta)>? SpinColumnMovements { get; set; }
    public float CurrentSpinMovement { get; set; }
    /// <summary>Runs as long as the slowest reel of the current spin, or of the last one.</summary>
    public Timer? SpinTimer { get; set; }

    public bool IsSpinning { get => _isSpinning; set => Change(ref _isSpinning, value, onIsSpinningChanged); }
    public bool IsCollecting { get => _isCollecting; set => Change(ref _isCollecting, value, onIsCollectingChanged); }
    public bool ReadyToSpin { get => _readyToSpin; set => Change(ref _readyToSpin, value, onReadyToSpinChanged); }

    public void RaiseSpinDataFilled() => onSpinDataFilled?.Invoke(SpinData!);
    public void RaiseColumnSpinningEnded() => onColumnSpinningEnded?.Invoke();

    /// <summary>Returns the weights for the next frame: the machine's own, or those of the included items.</summary>
    public Dictionary<ItemKeyProvider, int> GetFrequencies(DSVarGetter<int> itemFrequency)
    {
        if (SpinItemFrequencyMap is not null) return SpinItemFrequencyMap;
        Dictionary<ItemKeyProvider, int> weights = [];
        foreach (var pair in SpinIncludedItems?.Pairs ?? []) weights.Add(pair.KeyProvider!, itemFrequency.Get(pair.DataContext)!.Value);
        return weights;
    }
}

/// <summary>One cell of a spin: what it shows, and where it starts.</summary>
public class FrameGridInfo
{
    /// <summary>The prize; null for an empty cell, and for what the machine showed before the spin.</summary>
    public ItemKeyProvider? ItemGiverKeyProvider;
    public ItemKeyProviderCountPack? GivenItem;
    public IInventory? GivenInventory;
    public SceneObject? CollectActorBlueprint;
    /// <summary>Only while the cell is near the window.</summary>
    public IActor? DisplayActor;
    public RectTransform? RectTransform;
    public Vector2 InitialPosition;
    /// <summary>The column, and the row within the cell's frame.</summary>
    public int X, Y;
}

public class MNF_Spin : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_Spin> _spin = new();
    /// <summary>What was collected since the machine was opened. Leave it out if that inventory is a global one.</summary>
    [Authored] DSInstaller<InventoryData>? _spinCollectedInventory;
    /// <summary>Whether objects outside the machine can find it. Only for a level's single machine.</summary>
    [Authored] bool _isShared;

    public override void OnInstallManifestData(IActor? actor)
    {
        _spin.InstallField(actor);
        _spinCollectedInventory?.InstallField(actor);
        if (_isShared && actor is { IsDefaultBlueprintInstance: false }) DataSetRegistry<DS_Spin>.ShareData(null, _spin.DataSet!);
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        if (_isShared && IsInstalled) DataSetRegistry<DS_Spin>.UnShareData(null, _spin.DataSet!);
    }
}
