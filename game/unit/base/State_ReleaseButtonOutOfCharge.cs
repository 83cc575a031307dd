namespace Blastrix;

/// <summary>Holds the release button while the selected skin is nearly out of energy; a click opens the unit panel.</summary>
public class State_ReleaseButtonOutOfCharge : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<string> _selectedSkin = DSVarGetter<string>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<Button> _button = new();
    [Authored] EventField _releaseToShellSkinButtonClicked = new() { IsOptional = true };
    [Authored] GenericKey _shellSkinStoreGK;

    protected override void OnEnter()
    {
        base.OnEnter();
        _button.Value.Clicked += OpenSkins;
        UntilExit(() => _button.Value.Clicked -= OpenSkins);
        RegisterUpdate(UpdateMode.Update, StopIfCharged);
        StopIfCharged();
    }

    // Looked up each time: the player may change to a charged skin meanwhile.
    void StopIfCharged()
    {
        var isEmpty = HInventoryExtensions.TryGetItemKeyProviderFromItemKey(_selectedSkin.Value, out var skin)
            && skin.TryGetDataSet<DS_BlastrixSkinFuelHandler>(out var fuel)
            && fuel.TotalEnergy / fuel.FuelCellItem.TotalEnergy < BrixStaticContent.LowChargeConsideredFuel;
        if (!isEmpty) Actor.StopIfNot();
    }

    void OpenSkins()
    {
        if (_releaseToShellSkinButtonClicked.HasEventKey) _releaseToShellSkinButtonClicked.Raise(Actor);
        GlobalServices.GetService<IGameStateDependentPanelProvideService>().PreparePanel(_shellSkinStoreGK, null, null, alsoOpen: true);
    }
}
