/*
 * Turns a request event into an open panel by way of callbacks. An accepted item waits in
 * _waitingKey while the panel service prepares the panel, is then written into the panel's item
 * variable, and one frame later the panel is opened and watched for closing. Refusal, failure and
 * closing lead to Finish, which clears the shared fields and releases the event for the next
 * request. Leaving the state clears the same fields and unregisters from the event.
 */
namespace Blastrix;

/// <summary>
/// Opens a details panel on request, for the items of one list. The request stays active until the panel has closed or failed to open.
/// </summary>
public class State_ItemKeyProviderDetailsPanelTrigger : MonoStateComponent
{
    [Authored] AsyncEventField<ItemKeyProvider> _showRequest = new();
    [Authored] ItemRepresentationList _acceptedItems;
    [Authored] GenericKey _panelKey;
    IGameStateDependentPanelProvideService _panelService = null!;
    ItemKeyProvider? _waitingKey;
    DS_IToggleable? _shown;
    Routine? _opening;

    protected override void OnEnter()
    {
        _panelService = GlobalServices.GetService<IGameStateDependentPanelProvideService>();
        _showRequest.TryRegisterEvent(Actor, OnShowRequested, name);
    }

    protected override void OnExit()
    {
        Forget();
        _showRequest.TryUnregisterEvent(Actor);
    }

    void OnShowRequested(IEventContext? context, ItemKeyProvider item) => FinishOnError(() =>
    {
        if (!_acceptedItems.DSContextDictionary.ContainsKey(item.Key))
        {
            Finish();
            return;
        }
        _waitingKey = item;
        _panelService.PreparePanel(_panelKey, OnPrepared, _ => Finish(), alsoOpen: false);
    });

    void OnPrepared(IActor panel) => FinishOnError(() =>
    {
        // The key is gone if the state was left or the request finished during the preparation;
        // the late panel is then ignored.
        if (_waitingKey is null) return;
        panel.GetDataSet<IVar<ItemKeyProvider>>().Value = _waitingKey;
        _waitingKey = null;
        _opening = StaticUpdater.StartStaticRoutine(OpenNextFrame(panel));
    });

    IEnumerator OpenNextFrame(IActor panel)
    {
        yield return Wait.Frame;
        FinishOnError(() =>
        {
            var toggleable = _shown = panel.GetDataSet<DS_IToggleable>();
            toggleable.onClosed += OnClosed;
            ToggleableRequestProvider.OpenToggleable(_panelKey);
            // A panel that did not become visible may never raise onClosed, so the request ends
            // here.
            if (!toggleable.IsVisible) Finish();
        });
    }

    void OnClosed(DS_IToggleable panel) => Finish();

    // Finish the request even after an error, or the event would refuse all later ones.
    void FinishOnError(Action step)
    {
        try { step(); }
        catch (Exception error)
        {
            Log.Exception(error, this);
            Finish();
        }
    }

    void Finish()
    {
        Forget();
        _showRequest.FinishOperation();
    }

    /// <summary>
    /// Detaches from the shown panel before dropping it, so that its closing cannot end a later
    /// request.
    /// </summary>
    void Forget()
    {
        StaticUpdater.StopStaticRoutine(_opening);
        _shown?.onClosed -= OnClosed;
        (_waitingKey, _shown, _opening) = (null, null, null);
    }
}
