namespace Blastrix;

/// <summary>Lets a tutorial scroll to a skin's card.</summary>
public interface IBlastrixSelectionPanel
{
    ScrollList ScrollRect { get; }
    /// <summary>Returns the card, or null if the skin has none.</summary>
    IActor? FocusToBlastrixDisplay(ItemKeyProvider skin);
}

/// <summary>The unit panel's page of skins. It creates its cards when it first opens, and runs them while it is visible.</summary>
public class Panel_BlastrixSelect : QAToggleableActor, IBlastrixSelectionPanel
{
    const int CardsPerFrame = 5;
    /// <summary>The distance from the top of the list to the centre of a focused card, which is then shown whole.</summary>
    const float FocusOffset = 459;

    [Authored] DSGetter<DS_ItemDisplays> _itemDisplays = new();
    [Authored] ScrollList _scrollRect;
    readonly List<DS_BlastrixSkinItem> _requestedList = [];
    bool _isSpawned;
    CancellationTokenSource? _cancellationTokenSource;

    public ScrollList ScrollRect => _scrollRect;
    DS_ItemDisplays Cards => _itemDisplays.Required;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        this.ShareDataSet<IBlastrixSelectionPanel>(this);
        _itemDisplays.GetDataSet(this);
    }

    protected override void OnOpening()
    {
        if (_isSpawned)
        {
            foreach (var card in Cards.DisplayOrder) card.BeginIfNot();
            return;
        }
        _isSpawned = true;
        _cancellationTokenSource = new();
        SpawnCards(_cancellationTokenSource.Token).Forget();
    }

    protected override void OnClosed()
    {
        foreach (var card in Cards.DisplayOrder) card.StopIfNot();
    }

    protected override void OnStop()
    {
        base.OnStop();
        Cards.Clear(alsoStopActors: true, alsoDestroyActors: true);
        _isSpawned = false;
        _cancellationTokenSource?.Cancel();
        _cancellationTokenSource?.Dispose();
        _cancellationTokenSource = null;
        foreach (var skin in _requestedList) skin.SelectDisplayBlueprint.RequestRelease(this, null);
        _requestedList.Clear();
    }

    public IActor? FocusToBlastrixDisplay(ItemKeyProvider skin)
    {
        var content = _scrollRect.Content!;
        var card = Cards.ItemKeyProviderActorDictionary.GetValueOrDefault(skin);
        var y = card is null ? 0 : ((RectTransform)card.transform).RectIn(content).Center.Y + FocusOffset;
        content.AnchoredPosition = content.AnchoredPosition with { Y = -y };
        Log.Info($"YPos: {y} Content Height: {content.Size.Y} focused actor {card}");
        return card;
    }

    async Task SpawnCards(CancellationToken stopped)
    {
        var skins = DS_PlayerShellSkinLogic.GlobalSingle.MarketBlastrixs;
        for (var i = 0; i < skins.Count && !stopped.IsCancellationRequested; i++)
        {
            var skin = skins[i].GetDataSet<DS_BlastrixSkinItem>();
            _requestedList.Add(skin);
            var blueprint = await skin.SelectDisplayBlueprint.RequestAsset(this, null);
            if (stopped.IsCancellationRequested) return;
            if (blueprint is not null) SpawnCard(blueprint, skins[i]);
            if (i > 0 && i % CardsPerFrame == 0) await Wait.Frame.For(stopped);
        }
    }

    void SpawnCard(SceneObject blueprint, ItemKeyProvider skin)
    {
        var card = Objects.Clone(blueprint, Cards.Container).GetComponent<Actor>()!;
        card.sceneObject.name = skin.name;
        card.UserActor = this;
        card.InitializeIfNot();
        card.GetVariable<ItemKeyProvider>().Value = skin;
        if (_toggleableData.IsOpeningOrOpened) card.BeginIfNot();
        Cards.AddActor(card);
    }
}
