namespace Blastrix;

/// <summary>Makes sure that the first haul contains something to sell, and that the proceeds are enough for the first upgrade.</summary>
public class Tutorial_SellAll : FirstRunState
{
    const int MinHaul = 2;

    [Authored, Resolved] DSGetter<IInventory> _mineInventory = new();
    [Authored] GenericKey _collectPanelKey;
    [Authored] ItemKeyProvider _defaultResourceKey;
    [Authored] ItemKeyProvider _currency;
    [Authored] ItemRepresentationList _resources;

    IInventory Haul => _mineInventory.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        Register("SellAll", focusOnScreen: true);
        // At once, because the haul panel does not open for an empty haul.
        var isOnWayHome = BrixGameStateProvider.IsPlayerReleased || BrixGameStateProvider.PlayerInPreBase;
        if (isOnWayHome && Haul.GetItemCount(_defaultResourceKey) < MinHaul)
            Haul.AddItem(_defaultResourceKey, MinHaul, saveImmediately: false);
        StartRoutine(Teach());
    }

    IEnumerator Teach()
    {
        // If the game was closed after the sale, it starts at the base without the panel.
        var panels = GlobalServices.GetService<IToggleableProvideService>();
        yield return Wait.Until(
            () => panels.IsToggleablePrepared(_collectPanelKey.ID) || BrixGameStateProvider.GameState == BlastrixGameState.Base);
        yield return Wait.While(HasOre);
        TopUpFor(BRIXPlayerHelper_Upgrade.CountKey, _currency);
        Advance(InitialTutorialStage.SellAll, InitialTutorialStage.Upgrade);
    }

    bool HasOre()
    {
        foreach (var ore in _resources.KeyDictionary.Keys)
            if (Haul.GetItemCount(ore) > 0) return true;
        return false;
    }
}
