/*
 * Publishes one actor of the scene, its DS_Blastrix and its default bomb through static
 * properties, for code that has no reference to the unit. OnInitialize calls TakeUnit at once if
 * the actor is initialized, or else leaves it to the actor's event. From then on,
 * OnProviderChanged passes each new provider of the unit on to the static property, until
 * OnValidDestroy unsubscribes and withdraws the data. The setters of the data and of the provider
 * raise their events only if the value differs.
 */
namespace Blastrix;

/// <summary>Shortcuts to the player's unit, its position and its default bomb.</summary>
public class BRIXPlayerHelper_Blastrix : NonPersistentSingleton<BRIXPlayerHelper_Blastrix>
{
    [Authored] Actor _bombActor;
    [Authored] DSGetter<InventoryRepresentationKeeper> _repKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] DSVarGetter<string> _selectedSkin = DSVarGetter<string>.SingleGlobal();
    static DS_Blastrix? _playerBlastrixDataset;
    static ItemKeyProvider? _playerBlastrixDefaultBombProvider;

    /// <summary>
    /// Writes to the fields behind the two setters, so a reset raises no change events, and drops
    /// the subscribers, who must register again.
    /// </summary>
    static BRIXPlayerHelper_Blastrix() => Statics.OnReset(() =>
    {
        (_playerBlastrixDataset, BlastrixActor) = (null, null);
        (_playerBlastrixDefaultBombProvider, PlayerBlastrixDefaultBomb) = (null, null);
        onPlayerBlastrixDatasetChanged = null;
        onPlayerBlastrixDefaultBombProviderChanged = null;
    });

    /// <summary>Arguments: old data, new data.</summary>
    public static event Action<DS_Blastrix?, DS_Blastrix?>? onPlayerBlastrixDatasetChanged;
    public static event Action<ItemKeyProvider?, ItemKeyProvider?>? onPlayerBlastrixDefaultBombProviderChanged;

    public static Actor? BlastrixActor { get; set; }
    public static Transform MovementTransform => BlastrixActor!.MovementTransform;

    /// <summary>Null between two levels.</summary>
    public static DS_Blastrix? PlayerBlastrixDataset
    {
        get => _playerBlastrixDataset;
        set
        {
            var old = _playerBlastrixDataset;
            _playerBlastrixDataset = value;
            // Raised after the field is set, so handlers that read the property get the new unit.
            if (old != value) onPlayerBlastrixDatasetChanged?.Invoke(old, value);
        }
    }

    /// <summary>
    /// Follows the provider, but can be set separately; such a value lasts until the provider
    /// changes.
    /// </summary>
    public static ItemKeyProvider? PlayerBlastrixDefaultBomb { get; set; }

    public static ItemKeyProvider? PlayerBlastrixDefaultBombProvider
    {
        get => _playerBlastrixDefaultBombProvider;
        set
        {
            if (_playerBlastrixDefaultBombProvider == value) return;
            // Set before the event, so that handlers find the bomb that belongs to the new
            // provider. Without a provider there is no bomb.
            PlayerBlastrixDefaultBomb = value?.GetDataSet<DS_DefaultBombProvider>().UsedBombKey;
            var old = _playerBlastrixDefaultBombProvider;
            _playerBlastrixDefaultBombProvider = value;
            onPlayerBlastrixDefaultBombProviderChanged?.Invoke(old, value);
        }
    }

    /// <summary>
    /// Needs a unit, so it must not be read between two levels.
    /// </summary>
    public static SignalingList<ItemKeyProvider, ItemKeyProvider> PlayerBlastrixSelectedBombKeys => PlayerBlastrixDataset!.SelectedBombKeys;

    /// <summary>The data of the selected skin.</summary>
    public static IDataSetContext ActiveShellSkinContext => instance!._repKeeper.Required[instance._selectedSkin.Value];

    /// <summary>In world units below the surface.</summary>
    public static float Depth => -MovementTransform.Position.Y;
    /// <summary>In displayed metres.</summary>
    public static float DepthMultiplied => Depth * Metres.PerUnit;

    protected override void OnInitialize()
    {
        _selectedSkin.TryGetDataSet(null);
        _repKeeper.GetDataSet(null);
        if (_bombActor.IsInitialized) TakeUnit(_bombActor);
        else _bombActor.onAllowAdditionalDataOnInitialize += TakeUnit;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _bombActor.onAllowAdditionalDataOnInitialize -= TakeUnit;
        // TakeUnit may not have run yet, and then there is nothing to undo.
        if (PlayerBlastrixDataset is not { } unit) return;
        unit.onDefaultBombProviderKeyChanged -= OnProviderChanged;
        DataSetRegistry<DS_Blastrix>.UnShareData(unit);
        PlayerBlastrixDataset = null;
    }

    // Before any state of the unit runs, so that this class is notified first when the provider changes.
    void TakeUnit(IDataSetContext context)
    {
        _bombActor.onAllowAdditionalDataOnInitialize -= TakeUnit;
        BlastrixActor = _bombActor;
        var unit = _bombActor.GetDataSet<DS_Blastrix>();
        PlayerBlastrixDataset = unit;
        DataSetRegistry<DS_Blastrix>.ShareData(unit);
        // The event below reports only later changes, so the first provider is taken over here.
        // The unit's data is already published for the handlers.
        PlayerBlastrixDefaultBombProvider = unit.DefaultBombProvider;
        unit.onDefaultBombProviderKeyChanged += OnProviderChanged;
    }

    static void OnProviderChanged(IDataSetContext? unit, ItemKeyProvider? old, ItemKeyProvider? provider) =>
        PlayerBlastrixDefaultBombProvider = provider;
}
