/*
 * Tracks the selected card through an event field instead of setting it directly. Key presses and
 * the initial selection raise the event, and OnCardSelected alone updates the field and the
 * highlight, so a selection raised elsewhere is followed in the same way. Positions come from the
 * display order of the cards.
 */
namespace Blastrix;

/// <summary>Keeps one card of the armory selected, and moves the selection with the arrow keys.</summary>
public class State_ArmoryCardSelection : MonoStateComponent
{
    const float ScrollSeconds = 0.15f;

    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();
    [Authored] EventField<IActor> _cardSelected = new();
    /// <summary>Invisible buttons, so that the keys are disabled while something covers the page.</summary>
    [Authored] Button _left, _right, _up, _down;
    [Authored] int _columns = 4;
    [Authored] RectTransform _view;
    [Authored] ScrollRectScrollTo _scroller;
    Actor? _selected;

    List<Actor> Cards => _itemDisplays.Required.DisplayOrder;

    protected override void OnEnter()
    {
        base.OnEnter();
        // A new visit starts without a selection, as the cards of the previous one may be gone.
        _selected = null;
        RegisterToEventField(_cardSelected, OnCardSelected);
        Listen(_left, -1);
        Listen(_right, 1);
        Listen(_up, -_columns);
        Listen(_down, _columns);
        StartRoutine(SelectFirst());
        UntilExit(StopAllRoutines);
    }

    void Listen(Button key, int step)
    {
        key.Clicked += Move;
        UntilExit(() => key.Clicked -= Move);

        // With 4 columns, Down moves from index 1 to 5, and Right from 3 to 4, the start of the
        // next row. Without a selection IndexOf gives -1, so Right selects the first card.
        void Move() => Select(Cards.IndexOf(_selected!) + step);
    }

    IEnumerator SelectFirst()
    {
        while (Cards.Count == 0) yield return Wait.Frame;
        Select(0);
        // Places the view at the first card at once, without the scroll time used for key moves.
        _scroller.ScrollTo((RectTransform)Cards[0].transform, 0);
    }

    void Select(int index)
    {
        // A step past either end is ignored and does not wrap: Up from index 1 with 4 columns
        // gives -3.
        if (index < 0 || index >= Cards.Count) return;
        _cardSelected.Raise(Actor, Cards[index]);
        var card = (RectTransform)Cards[index].transform;
        var (place, view) = (card.RectIn(_view), _view.Rect);
        // Scrolls only if the card's top or bottom edge lies outside the view, so moves between
        // visible cards leave the page still.
        if (place.Min.Y < view.Min.Y || place.Max.Y > view.Max.Y) _scroller.ScrollTo(card, ScrollSeconds);
    }

    void OnCardSelected(EventArgs args, IActor card)
    {
        // The previous card may have been destroyed since it was selected.
        if (_selected.IsAlive()) _selected.GetComponent<KeySelection>()!.Show(false);
        _selected = card as Actor;
        _selected?.GetComponent<KeySelection>()!.Show(true);
    }
}
