/*
 * Carries a skin change from the request to the saved selection and on to the unit's skin
 * variable. A request for this unit is held until its change starts, and its key is then written
 * either at once or when the animation of a listener ends. Writing the selection triggers
 * SelectedSkinChanged, which saves and mirrors it. One request is held at a time, and exit drops
 * it.
 */
namespace Blastrix;

/// <summary>Saves the requested skin as the selection, and copies the selection to the unit's skin variable.</summary>
public class State_SyncPlayerSelectedSkinKey : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _repKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<string> _selectedSkin = DSVarGetter<string>.SingleGlobal();
    [Authored] EventField<ChangeBlastrixRequest> _changeBlastrixRequest = new();
    ChangeBlastrixRequest? _registeredChangeBlastrixRequest;

    protected override void OnEnter()
    {
        base.OnEnter();
        // The event reports later changes only, so the stored selection is copied once by hand.
        Mirror(_selectedSkin.Value);
        _selectedSkin.onValueChanged += SelectedSkinChanged;
        UntilExit(() => _selectedSkin.onValueChanged -= SelectedSkinChanged);
        RegisterToEventField(_changeBlastrixRequest, OnChangeBlastrixRequested);
        UntilExit(DropRequest);
        FinishIfNot();
    }

    void SelectedSkinChanged(IDataSetContext? context, string oldKey, string newKey)
    {
        ((DataSet)_selectedSkin.Required).SaveData(null);
        Mirror(newKey);
    }

    // The skin may no longer exist.
    void Mirror(string? key) =>
        _itemKeyDataset.Value = _repKeeper.Required.KnownItemKeys.GetValueOrDefault(key ?? "") is { } skin
            && skin.TryGetDataSet<DS_BlastrixSkinItem>(out _)
            ? skin
            : DS_PlayerShellSkinLogic.GlobalSingle.DefaultPlayerSkin!;

    void OnChangeBlastrixRequested(EventArgs args, ChangeBlastrixRequest request)
    {
        if (!ReferenceEquals(request.TargetedActor, Actor.FinalUser)) return;
        // A newer request replaces the held one, which can then no longer write its skin when its
        // animation ends.
        DropRequest();
        _registeredChangeBlastrixRequest = request;
        request.onStartChanging += OnBlastrixChangeStarted;
    }

    void OnBlastrixChangeStarted(ChangeBlastrixRequest request)
    {
        // Listeners have set IsChanging by now if they animate. The next change of it can then
        // only be to false, which is the end. Without an animation no such event would come, so
        // the skin is applied directly.
        if (request.IsChanging) request.onIsChangingChanged += OnBlastrixChangeEnded;
        else OnBlastrixChangeEnded(request, false);
    }

    void OnBlastrixChangeEnded(ChangeBlastrixRequest request, bool isChanging)
    {
        // Done before the write: a listener of the selection may raise a new request, which a
        // later drop would discard.
        DropRequest();
        _selectedSkin.Value = request.RequestedSkinKey.Key;
    }

    void DropRequest()
    {
        // Removing a handler that was not added does nothing, so this works at each stage of a
        // request.
        _registeredChangeBlastrixRequest?.onStartChanging -= OnBlastrixChangeStarted;
        _registeredChangeBlastrixRequest?.onIsChangingChanged -= OnBlastrixChangeEnded;
        _registeredChangeBlastrixRequest = null;
    }
}
