namespace Blastrix;

/// <summary>
/// Shows the types of boxes of which there are too many, and discards them one after another when its button is pressed. If boxes on the
/// shelf can be opened, another button leads there.
/// </summary>
public class Panel_ItemBoxDiscard : QAToggleableActor
{
    const float ButtonPopDuration = 0.5f, ButtonHideDuration = 0.35f, CloseDelay = 0.25f;

    [Authored] RectTransform _panelToShake;
    [Authored] Transform _spawnTransform;
    [Authored] Button _discardButton;
    [Authored] Button _shelfButton;
    [Authored] SceneObject _itemBoxDiscardSmoke;
    [Authored] float _xDistanceBetweenSpawnedItems = 100;
    [Authored] float _delayBetweenSpawningItems = 2;
    [Authored] float _delayBetweenDiscardingItems = 0.5f;
    [Authored] float _moveDuration = 0.5f;
    [Authored] Ease _moveEase = Ease.OutBack;
    [Authored] Vector2 _shakeStrength;
    [Authored] float _shakeDuration;
    [Authored] int _shakeVibrato;
    [Authored] float _shakeElasticity;

    /// <summary>From left to right.</summary>
    readonly List<ItemBoxDiscardDisplay> _itemBoxDiscardDisplayList = [];
    Vector2 _panelInitialPosition;
    Routine? _sequence;

    /// <summary>Whether the player wants to open boxes instead of discarding any.</summary>
    public bool IsShelfWanted { get; private set; }
    public SceneObject SpawnBlueprint => DS_ItemBoxGlobal.GlobalSingle.ItemBoxDiscardDisplayBlueprint!;

    protected override void OnAwake()
    {
        base.OnAwake();
        _panelInitialPosition = _panelToShake.AnchoredPosition;
    }

    protected override void OnOpening()
    {
        base.OnOpening();
        Clear();
        EndShake();
        IsShelfWanted = false;
        var known = InventoryRepresentationKeeper.GlobalSingle.KnownItemMinimizedKeys;
        var waiting =
            DS_ItemBoxGlobalPersistent.GlobalSingle.ItemBoxCountsToDiscard.Where(entry => entry.Value > 0 && known.ContainsKey(entry.Key));
        _sequence = StartRoutine(LineUp([.. waiting.Select(entry => known[entry.Key])]));
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        Clear();
    }

    protected override void OnStop()
    {
        base.OnStop();
        Clear();
    }

    IEnumerator LineUp(ItemKeyProvider[] boxes)
    {
        var pause = Wait.Seconds(_delayBetweenSpawningItems);
        foreach (var box in boxes)
        {
            AddInTheMiddle(box);
            yield return pause;
        }
        yield return pause;

        foreach (var display in _itemBoxDiscardDisplayList) display.SettleState();
        var leadsToShelf = DefaultPlayerInventory.Data.GetOwnedItemBoxes().CheckIfAnyOpenReady(DefaultPlayerInventory.Data);
        // Escape means back everywhere else, so it must not discard anything.
        _discardButton.Key = leadsToShelf ? Key.D : Key.Enter;
        _discardButton.Clicked += OnDiscardButtonClicked;
        ItemBoxDiscardDisplay.PopIn(_discardButton.sceneObject, ButtonPopDuration);
        if (!leadsToShelf) yield break;
        _shelfButton.Clicked += OnShelfButtonClicked;
        ItemBoxDiscardDisplay.PopIn(_shelfButton.sceneObject, ButtonPopDuration);
    }

    void AddInTheMiddle(ItemKeyProvider box)
    {
        var row = _itemBoxDiscardDisplayList;
        var half = row.Count * 0.5f;
        var display = Objects.Clone(SpawnBlueprint, _spawnTransform).GetComponent<ItemBoxDiscardDisplay>()!;
        display.Configure(box);
        row.Insert(half.CeilToInt(), display);
        ((RectTransform)display.transform).AnchoredPosition = Vector2.Zero;
        ItemBoxDiscardDisplay.PopIn(display.sceneObject, _moveDuration);
        for (var i = 0; i < row.Count; i++)
            ((RectTransform)row[i].transform).MoveAnchoredXTo((i - half) * _xDistanceBetweenSpawnedItems, _moveDuration).Eased(_moveEase);
    }

    void OnShelfButtonClicked()
    {
        IsShelfWanted = true;
        Close();
    }

    void OnDiscardButtonClicked()
    {
        _discardButton.Clicked -= OnDiscardButtonClicked;
        HideShelfButton();
        Objects.Clone(_itemBoxDiscardSmoke);
        Tweens.Kill(_discardButton.transform);
        _discardButton.transform.ScaleTo(0, ButtonHideDuration).Eased(Ease.InBack);
        _sequence = StartRoutine(DiscardAll());
    }

    IEnumerator DiscardAll()
    {
        foreach (var display in Enumerable.Reverse(_itemBoxDiscardDisplayList))
        {
            Shake();
            display.DiscardItem();
            yield return Wait.Seconds(_delayBetweenDiscardingItems);
        }
        EndShake();
        yield return Wait.Seconds(CloseDelay);
        Close();
    }

    void Close()
    {
        ToggleableRequestProvider.CloseToggleable(ActorID);
        if (_toggleableData.IsOpeningOrOpened) _toggleableData.CloseIfNot(default);
    }

    void HideShelfButton()
    {
        _shelfButton.Clicked -= OnShelfButtonClicked;
        _shelfButton.sceneObject.SetActive(false);
    }

    void Shake()
    {
        static float Sign() => Chance.Cosmetic.Next(2) == 0 ? -1 : 1;

        EndShake();
        _panelToShake.PunchPosition(new(Sign() * _shakeStrength.X, Sign() * _shakeStrength.Y, 0), _shakeDuration, _shakeVibrato,
            _shakeElasticity);
    }

    void EndShake()
    {
        Tweens.Kill(_panelToShake);
        _panelToShake.AnchoredPosition = _panelInitialPosition;
    }

    void Clear()
    {
        StopRoutine(_sequence);
        foreach (var display in _itemBoxDiscardDisplayList) display.sceneObject.Destroy();
        _itemBoxDiscardDisplayList.Clear();
        _discardButton.Clicked -= OnDiscardButtonClicked;
        _discardButton.sceneObject.SetActive(false);
        HideShelfButton();
    }
}

/// <summary>Plays its timeline once and is then removed.</summary>
public class ItemBoxDiscardSmoke : Component
{
    [Authored] TimelineDirector _playableDirector;

    protected override void WhenStarted()
    {
        _playableDirector.Stopped += _ => sceneObject.Destroy();
        _playableDirector.Play();
    }
}
