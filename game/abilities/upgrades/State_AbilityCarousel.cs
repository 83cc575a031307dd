namespace Blastrix;

/// <summary>Fills the page's carousel with the running ability displays, and turns it with two buttons.</summary>
[ListedAfter(typeof(State_AbilityUpgradePanel))] // which begins the displays
public class State_AbilityCarousel : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_AbilityUpgradePanel> _abilityUpgradePanel = new();
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();
    [Authored, Resolved] DSGetter<DS_BrixScrollPanel> _scrollPanel = new();
    [Authored] State_BrixScrollPanel _carousel;
    [Authored] Button _previous;
    [Authored] Button _next;

    List<Actor> Cards => _itemDisplays.Required.DisplayOrder;
    bool IsPair => Cards.Count == 2;
    int Middle => Cards.FindIndex(card => (IActor)card == _scrollPanel.Required.DisplayedActor);

    protected override void OnEnter()
    {
        foreach (var card in _abilityUpgradePanel.Required.AbilityUpgradeActors.Where(card => card.IsRunning))
            _itemDisplays.Required.AddActor(card);
        _carousel.CheckoutEnter(Actor);
        // With two cards there is nothing to turn. Three cards fit on the page, so start with the second one in the middle.
        var panel = _scrollPanel.Required;
        panel.PointerDownUpBehaviour.enabled = !IsPair;
        if (IsPair) panel.Scroll = -panel.Padding / 2;
        else TurnTo(Cards.Count >= 3 ? 1 : 0);
        ShowButtons(null, null);
        _scrollPanel.Required.onDisplayedActorChanged += ShowButtons;
        _previous.Clicked += OnPrevious;
        _next.Clicked += OnNext;
    }

    protected override void OnExit()
    {
        _scrollPanel.Required.onDisplayedActorChanged -= ShowButtons;
        _previous.Clicked -= OnPrevious;
        _next.Clicked -= OnNext;
        _carousel.CheckoutExit();
    }

    void OnPrevious() => TurnTo(Middle - 1);
    void OnNext() => TurnTo(Middle + 1);

    void TurnTo(int index)
    {
        if (Cards.ElementAtOrDefault(index) is { } card) _carousel.ScrollToItemKey(_itemDisplays.Required.ActorItemKeyDictionary[card]);
    }

    void ShowButtons(IActor? oldCard, IActor? newCard)
    {
        _previous.sceneObject.SetActive(!IsPair && Middle > 0);
        _next.sceneObject.SetActive(!IsPair && Middle < Cards.Count - 1);
        // Each card keeps its key. A player who has learnt it would otherwise buy another ability.
        var (first, last) = IsPair ? (0, 1) : (Math.Max(Middle - 1, 0), Middle + 1);
        for (var i = 0; i < Cards.Count; i++)
            if (Cards[i].GetComponentInChildren<Button>(includeInactive: true) is { } buy)
                buy.Key = i >= first && i <= last ? Key.Digit1 + i : Key.None;
    }
}
