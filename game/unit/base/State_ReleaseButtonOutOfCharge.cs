namespace Blastrix;

/// <summary>Takes over the start button while the selected skin has almost no energy. A click opens the unit panel.</summary>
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

    // Read the selection each time, because the player may select a charged skin.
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
