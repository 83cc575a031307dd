/*
 * Switches launchers between two states, by selected bomb or by active bomb. Both machines force
 * manual updates and call Evaluate from an event of the dataset they watch, so a change that
 * raises no event goes unnoticed. The handlers ignore the event's arguments, and the conditions
 * read the dataset again.
 */
namespace Blastrix;

/// <summary>Runs one state while the launcher's bomb is the selected one, and another while it is not.</summary>
public class SM_BlastrixLauncherSelected : MoldedStateMachineComponent
{
    [Authored, Resolved] DSGetter<DS_Blastrix> _blastrixDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _itemKey = new();
    [Authored] StateField _selected = new();
    [Authored] StateField _notSelected = new();

    protected override bool ForceManualUpdate => true;
    /// <summary>
    /// Read from the dataset, because a selection made before entry raises no further event.
    /// </summary>
    protected override StateField InitialState => IsSelected() ? _selected : _notSelected;

    protected override void OnRequireAddTransitions()
    {
        // The two conditions are exact opposites, so at any moment only the transition out of the
        // wrong state can fire.
        AddCallbackTransition(_selected, _notSelected, () => !IsSelected());
        AddCallbackTransition(_notSelected, _selected, IsSelected);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _blastrixDataset.Required.onSelectedBombKeyChanged += OnSelectionChanged;
        UntilExit(() => _blastrixDataset.Required.onSelectedBombKeyChanged -= OnSelectionChanged);
    }

    /// <summary>
    /// Compares the unit's selection with the launcher's own key, so each launcher decides for
    /// itself.
    /// </summary>
    bool IsSelected() => _blastrixDataset.Required.SelectedBombKey == _itemKey.Value;

    void OnSelectionChanged(IDataSetContext? unit, ItemKeyProvider? old, ItemKeyProvider? selected) => Evaluate();
}

/// <summary>Runs one state while the launcher has an active bomb, and another while it has none.</summary>
public class SM_BlastrixLauncherInstanceActive : MoldedStateMachineComponent
{
    [Authored, Resolved] DSGetter<DS_BlastrixUsableItemLauncher> _gunDisplay = new();
    [Authored] StateField _usableInstanceActive = new();
    [Authored] StateField _usableInstanceNotActive = new();

    protected override bool ForceManualUpdate => true;
    protected override StateField InitialState => _usableInstanceNotActive;

    protected override void OnRequireAddTransitions()
    {
        // These transitions are not tied to a source state; the opposite null checks decide which
        // state should run.
        AddAnyCallbackTransition(_usableInstanceActive, () => _gunDisplay.Required.FireActorInstance is not null);
        AddAnyCallbackTransition(_usableInstanceNotActive, () => _gunDisplay.Required.FireActorInstance is null);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _gunDisplay.Required.onFireActorInstanceChanged += OnInstanceChanged;
        UntilExit(() => _gunDisplay.Required.onFireActorInstanceChanged -= OnInstanceChanged);
    }

    /// <summary>
    /// Relies on FireActorInstance storing the new value before it raises the event; otherwise the
    /// conditions would still see the old bomb. Setting the same bomb again raises nothing.
    /// </summary>
    void OnInstanceChanged(IActor? old, IActor? instance) => Evaluate();
}
