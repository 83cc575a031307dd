/*
 * Builds the page of runes to choose from. Each entry asks the slot controller for the spare runes
 * and clones one card for each, and the exit destroys the cards, so the list is not rebuilt while
 * the page is open. Choosing is left to the cards; this state handles only the close buttons,
 * which clear the panel's slot selection after a short delay.
 */
namespace Blastrix;

/// <summary>Lists the unlocked runes that are not in a slot. Their cards appear one after the other.</summary>
public class State_RunePanelSpawn : MonoStateComponentWithCancellationToken
{
    const float PopSeconds = 0.2f, SecondsBetweenPops = 0.1f, CloseDelay = 0.2f;
    /// <summary>No digits: on the page that comes back after a choice, those buy upgrades.</summary>
    static readonly Key[] _keys = [Key.R, Key.T, Key.Y, Key.U, Key.I, Key.O, Key.P, Key.B, Key.N, Key.M];

    [Authored, Resolved] DSGetter<DS_ItemDisplays> _runeDisplays = new();
    [Authored] SceneObject _runeDisplayBlueprint;
    [Authored] SceneObject _itemsAvailable;
    [Authored] SceneObject _noItemAvailable;
    [Authored] Button[] _closeButtons = [];
    IRunePanelControlService _runePanelControlService = null!;
    IRuneSlotController _runeSlotController = null!;

    public Transform SpawnTransform => _runeDisplays.Required.Container;

    protected override void OnGetData()
    {
        _runePanelControlService = Actor.GetDataSet<IRunePanelControlService>();
        _runeSlotController = GlobalServices.GetService<IRuneSlotController>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var button in _closeButtons)
        {
            button.Clicked += OnCloseClicked;
            UntilExit(() => button.Clicked -= OnCloseClicked);
        }

        var runes = _runeSlotController.GetUnlockedAndUnpluggedRuneKeys();
        _itemsAvailable.SetActive(runes.Count > 0);
        _noItemAvailable.SetActive(runes.Count == 0);
        // Lowest SecondaryValue first; runes with equal values keep the controller's order. The
        // index sets both the card's key and its turn to appear.
        foreach (var (index, rune) in runes.OrderBy(rune => rune.GetDataSet<DS_ItemValue>().SecondaryValue).Index())
            Spawn(rune, index);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _runeDisplays.Required.Clear(alsoStopActors: true, alsoDestroyActors: true);
    }

    void Spawn(ItemKeyProvider rune, int index)
    {
        var card = Objects.Clone(_runeDisplayBlueprint, SpawnTransform).GetComponent<Actor>()!;
        card.sceneObject.name = rune.name;
        // Starts at zero, or the card would be visible at full size during its delay.
        card.transform.LocalScale = Vector3.Zero;
        // The first card grows from 0.1 to 0.3 seconds and the second from 0.2 to 0.4, so
        // neighbours overlap.
        card.transform.ScaleTo(1, PopSeconds).Eased(Ease.OutBack).Delayed((index + 1) * SecondsBetweenPops);
        card.GetComponentInChildren<State_RuneSelectableDisplay>()!.ShowKey(_keys.ElementAtOrDefault(index));
        // The card's state reads its rune on entering, so the variable must be filled before the
        // actor starts.
        Actor.StartTransientUsedActor(card, onBeforeStartActor: _ => card.GetDataSet<IVar<ItemKeyProvider>>().Value = rune);
        _runeDisplays.Required.AddActor(card);
    }

    void OnCloseClicked() => Close(_runningTokenSource!.Token).Forget(this);

    // The delay lets the button finish its own animation.
    async Task Close(CancellationToken token)
    {
        try
        {
            await Wait.Seconds(CloseDelay).For(token);
            _runePanelControlService.ResetSelectingSlot();
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            // Only real errors are logged; a cancelled wait passes the filter and leaves the
            // selection alone.
            Log.Error("Error while closing rune panel: " + error.Message, this);
        }
    }
}
