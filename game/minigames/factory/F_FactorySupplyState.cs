namespace Blastrix;

/// <summary>Offers to sell the haul to the factory, which pays the same as at home. Its own stock does not change.</summary>
public class F_FactorySupplyState : MonoStateComponent
{
    const string Placement = "Factory";
    const float PromptHeight = 3.2f;
    const int MaxIcons = 8;

    /// <summary>Contains the haul.</summary>
    [Authored, Resolved] DSGetter<IInventory> _mineInventory = new();
    [Authored] ItemRepresentationList _mines;
    [Authored] TriggerArea2D _triggerArea;
    /// <summary>Where the ore lands.</summary>
    [Authored] Transform _intake;
    [Authored] EventField<ItemSoldArgs> _itemSold = new();
    [Authored] SimplePlaySoundSettings _paidSound = new();
    IActor? _unit;

    IInventory Haul => _mineInventory.Required;
    IEnumerable<ItemKeyProvider> OreInHaul => _mines.Pairs.Select(pair => pair.KeyProvider!).Where(ore => Haul.GetItemCount(ore.Key) > 0);
    static IInGameConfirmButton? Prompt => GlobalDataSets.TryGetDataSet<IInGameConfirmButton>();

    protected override void OnEnter()
    {
        base.OnEnter();
        _triggerArea.onTriggerEnterEvent += OnEntered;
        _triggerArea.onTriggerExitEvent += OnExited;
        Haul.onItemAdded += OnItemAdded;
        UntilExit(() =>
        {
            Haul.onItemAdded -= OnItemAdded;
            _triggerArea.onTriggerEnterEvent -= OnEntered;
            _triggerArea.onTriggerExitEvent -= OnExited;
            Leave();
        });
    }

    void OnEntered(Collider collider, IActor? actor)
    {
        _unit = actor;
        if (OreInHaul.Any()) Offer();
        else Prompt?.Show("BRING US ORE", null, _intake, PromptHeight, null, "Okay", hideOnClick: true);
    }

    // Collected ore reaches the haul a little later, and counts for the price.
    void OnItemAdded(string itemKey, int count)
    {
        if (_unit is not null && OreInHaul.Any()) Offer();
    }

    void Offer() => Prompt?.Show($"WE PAY {Price()} COINS", Deliver, _intake, PromptHeight, null, "Sell", hideOnClick: true);

    int Price() => OreInHaul.Sum(ore => Sellable(ore).GetPrice(Haul.GetItemCount(ore.Key), Earning));
    float Earning => _unit!.GetDataSet<IBlastrixAttributeProvider>().EarningMultiplierAttribute!.Current;
    static SellAbleItemDataset Sellable(ItemKeyProvider ore) => ore.GetDefaultKeeperItemContext().GetDataSet<SellAbleItemDataset>();

    void OnExited(Collider collider, IActor? actor) => Leave();

    void Leave()
    {
        if (_unit is not null) Prompt?.Hide();
        _unit = null;
    }

    // Everything happens in one frame, so that the ore can neither be lost nor paid twice.
    void Deliver()
    {
        if (_unit is null) return;
        var earning = Earning;
        var icons = new List<ItemKeyProviderCountPack>();
        foreach (var ore in OreInHaul.ToArray())
        {
            var given = new ItemKeyProviderCountPackArray();
            if (!Sellable(ore).TrySellAll(Haul, DefaultPlayerInventory.Data, ore, out var pieces, earning, given)) continue;
            _itemSold.Raise(Actor, new(Placement, ore, Actor, pieces, IsSpecialSell: false, given));
            icons.Add(new(ore, pieces));
        }
        Haul.SaveData(null);
        DefaultPlayerInventory.Data.SaveData(null);
        _paidSound.PlaySound();
        foreach (var pack in icons) Fly(pack);
    }

    void Fly(ItemKeyProviderCountPack ore) => GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
    {
        ItemFlowArgs = new()
        {
            GivenItems = [ore], SpawnCountRange = new(Math.Min(ore.Count, MaxIcons), Math.Min(ore.Count, MaxIcons) + 1),
            SpawnPositionRandomnessForAxises = new(50)
        },
        MovementArgs = new()
        {
            SpawnTransform = _unit!.MovementTransform, OptionalReachedTransform = _intake, SplineType = CurveMotionSplineType.CurvedSpline
        },
    });
}
