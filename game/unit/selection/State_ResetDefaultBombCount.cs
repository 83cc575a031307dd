namespace Blastrix;

/// <summary>
/// Gives the player a full load of the default bomb, including upgrades, and selects it. Removes the default bombs of other providers.
/// </summary>
public class State_ResetDefaultBombCount : MonoStateComponent
{
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _multiplier = new();
    [Authored] ItemRepresentationList _defaultBombProviderList;
    DS_Blastrix _playerBlastrix = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _playerBlastrix = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        _playerBlastrix.onDefaultBombProviderKeyChanged += OnProviderChanged;
        UntilExit(() => _playerBlastrix.onDefaultBombProviderKeyChanged -= OnProviderChanged);
        Refill();
        _multiplier.Required.onCurrentChanged += OnMultiplierChanged;
        UntilExit(() => _multiplier.Required.onCurrentChanged -= OnMultiplierChanged);
    }

    void OnProviderChanged(IDataSetContext? unit, ItemKeyProvider? old, ItemKeyProvider? provider) => Refill();

    void OnMultiplierChanged(IActor? unit, float old, float multiplier)
    {
        // An upgrade first resets the attribute to 100, which would count as thousands of collected bombs.
        if (_multiplier.Required is not IAttributeModificationHandler { IsResetting: true }) Refill();
    }

    void Refill()
    {
        var current = BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBombProvider!;
        _defaultBombProviderList.InitializeDictionaries();
        foreach (var provider in _defaultBombProviderList.KeyDictionary.Values)
            if (provider.Key != current.Key)
                DefaultPlayerInventory.SetItemCount(provider.GetDataSet<DS_DefaultBombProvider>().UsedBombKey, 0, saveImmediately: false);

        var supply = current.GetDataSet<DS_DefaultBombProvider>();
        DefaultPlayerInventory.SetItemCount(supply.UsedBombKey, (_multiplier.Required.Current * supply.DefaultBombCount).RoundToInt(),
            saveImmediately: false);
        _playerBlastrix.SelectedBombKey = BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb;
    }
}
