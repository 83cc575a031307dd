namespace Blastrix;

/// <summary>
/// Shows a chest where it was blasted free, after the explosion, without pausing the game. A click opens it, and its items fly to their
/// counters. If the player does not click it, it opens by itself.
/// </summary>
public class State_InGameChestObtainedPanel : MonoStateComponent
{
    const float BlastSeconds = 0.8f, LongestBlast = 3, Patience = 10, RattlingSeconds = 0.35f, PopSeconds = 0.3f, BetweenItems = 0.45f,
        TimeToLook = 1.1f;
    /// <summary>How often the waiting chest hops in its animation, and how long it waits before the first time.</summary>
    const float BetweenHops = 1.6f, FirstHop = 0.65f;
    const float IconScatter = 50, Spacing = 350;
    const int MaxIcons = 20;
    /// <summary>Keeps the chest on the screen, and the items above it away from the widgets at the top.</summary>
    static readonly Vector2 _margin = new(560, 880);
    /// <summary>Keeps the first and the last item on the screen.</summary>
    const float ItemMargin = 350;
    /// <summary>Keeps its button above the ability and bomb buttons, which would take its presses.</summary>
    const float LowerMargin = 900;
    /// <summary>Half the size of the chest with its button, and of the unit, with a gap in between.</summary>
    static readonly Vector2 _reach = new(400, 420);
    /// <summary>From the chest to the middle between its top and the lower edge of its button.</summary>
    const float ButtonShift = -110;
    /// <summary>
    /// The chest only changes to the other side of the unit if the unit is this far past it. Otherwise, it would jump to and fro.
    /// </summary>
    const float PastUnit = 100;
    const float StepAsideSpeed = 3000;
    /// <summary>The offset from the unit, for a box without a position.</summary>
    static readonly Vector3 _besideUnit = new(1.8f, 0.6f, 0);

    [Authored] AsyncEventField<ItemObtainShowRequest> _onItemObtained = new();
    [Authored] List<InGameObtainedItem> _chestItemsUI = [];
    [Authored] RectTransform _view, _items;
    [Authored] Transform _chest;
    [Authored] Button _openButton;
    [Authored] Image _chestClosed, _chestOpened;
    [Authored] SceneObject _confetti;
    /// <summary>Shows the names of the items.</summary>
    [Authored] SceneObject _nameplate;
    [Authored] Label _name;
    [Authored] AudioSource _source;
    [Authored] AudioClip _chestPanelOpenSound, _chestIdleSound, _chestOpeningSound, _prizePopSound;
    float _itemsWidth, _stepAside, _side = 1;
    bool _isOpened;

    protected override void OnEnter()
    {
        base.OnEnter();
        Clear();
        _openButton.Clicked += Open;
        UntilExit(() => _openButton.Clicked -= Open);
        _onItemObtained.TryRegisterEvent(Actor, OnItemObtained, ObtainedRequestPriorities.InGameChestObtainedPanel, "InGameChest");
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        Clear();
        GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>()?.HiddenCounts.Clear();
        _onItemObtained.TryUnregisterEvent(Actor);
    }

    void Open() => _isOpened = true;

    void OnItemObtained(IEventContext? context, ItemObtainShowRequest request)
    {
        if (!BrixGameStateProvider.IsPlayerReleased || request.ItemKeyProviderCountPackArray.Count == 0
            || request.ItemsProvider is not { } provider || !provider.TryGetDataSet<DS_ItemBox>(out var box))
        {
            RevealFound(request);
            _onItemObtained.FinishOperation();
            return;
        }
        // The next presenter shows the items that don't fit.
        var packs = request.ItemKeyProviderCountPackArray.Take(_chestItemsUI.Count).ToArray();
        foreach (var pack in packs)
        {
            request.ItemKeyProviderCountPackArray.Remove(pack);
            if (request.FoundAt is null) FindFlights.HoldBack(pack);
        }
        RevealFound(request);
        StartRoutine(Present(packs, box, request.FoundAt));
    }

    /// <summary>The other presenters hide the items themselves.</summary>
    static void RevealFound(ItemObtainShowRequest request)
    {
        if (request.FoundAt is null) return;
        foreach (var pack in request.ItemKeyProviderCountPackArray) FindFlights.Reveal(pack);
    }

    IEnumerator Present(ItemKeyProviderCountPack[] packs, DS_ItemBox box, Vector3? foundAt)
    {
        var place = foundAt ?? BRIXPlayerHelper_Blastrix.MovementTransform.Position + _besideUnit;
        var unit = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        for (var waited = 0f; waited < BlastSeconds || waited < LongestBlast && unit.ActiveUsableInstance.IsAlive(); waited += Clock.Delta)
            yield return Wait.Frame;

        BorrowPictures(box);
        (_isOpened, _stepAside) = (false, float.NaN);
        _view.sceneObject.SetActive(true);
        _view.LocalScale = Vector3.Zero;
        _view.ScaleTo(1, PopSeconds).Eased(Ease.OutBack);
        _source.PlayOneShot(_chestPanelOpenSound);
        var hop = FirstHop;
        for (var waited = 0f; waited < Patience && !_isOpened && BrixGameStateProvider.IsPlayerReleased; waited += Clock.Delta)
        {
            if (waited >= hop)
            {
                _source.PlayOneShot(_chestIdleSound);
                hop += BetweenHops;
            }
            Follow(place);
            yield return Wait.Frame;
        }

        _openButton.sceneObject.SetActive(false);
        _chest.PunchRotation(new(0, 0, 14), RattlingSeconds, vibrato: 12);
        _source.PlayOneShot(_chestOpeningSound);
        yield return FollowFor(RattlingSeconds, place);
        _chestClosed.sceneObject.SetActive(false);
        _chestOpened.sceneObject.SetActive(true);
        _confetti.SetActive(true);
        _chest.PunchScale(new(0.15f, 0.25f, 0), PopSeconds, vibrato: 1);
        _itemsWidth = (packs.Length - 1) * Spacing;
        foreach (var (index, pack) in packs.Index())
        {
            var slot = _chestItemsUI[index];
            slot.transform.LocalPosition = new(index * Spacing, 0, 0);
            slot.Activate(pack.ItemKey, pack.Count);
            slot.transform.LocalScale = Vector3.Zero;
            slot.transform.ScaleTo(1, PopSeconds).Eased(Ease.OutBack);
            _nameplate.SetActive(true);
            _name.Text = pack.ItemKey.GetItemName();
            _source.PlayOneShot(_prizePopSound);
            yield return FollowFor(BetweenItems, place);
        }
        yield return FollowFor(TimeToLook, place);

        foreach (var (pack, slot) in packs.Zip(_chestItemsUI))
        {
            var icons = Math.Clamp(pack.Count / 2, 1, MaxIcons);
            if (foundAt is not null) FindFlights.Reveal(pack);
            FindFlights.Burst(pack, slot.transform, new(icons, icons), IconScatter, delay: 0, isAskedFor: _isOpened);
        }
        yield return _view.ScaleTo(0, PopSeconds).Eased(Ease.InBack);
        Clear();
        _onItemObtained.FinishOperation();
    }

    IEnumerator FollowFor(float seconds, Vector3 place)
    {
        for (; seconds > 0; seconds -= Clock.Delta)
        {
            Follow(place);
            yield return Wait.Frame;
        }
    }

    void Follow(Vector3 place)
    {
        if (OnScreen(BRIXPlayerHelper_Blastrix.MovementTransform.Position) is not { } unit || OnScreen(place) is not { } chest) return;
        var screenHalf = _view.ParentRect!.Rect.Size / 2;
        var room = screenHalf - _margin;
        chest = Vector2.Clamp(chest, new(-room.X, LowerMargin - screenHalf.Y), room);
        chest.X += StepAside(chest, unit, room.X);
        _view.AnchoredPosition = chest;
        // The first item is on the left, and all of them are centered above the chest if there is room.
        var (left, right) = (ItemMargin - screenHalf.X, screenHalf.X - ItemMargin - _itemsWidth);
        _items.AnchoredPosition =
            _items.AnchoredPosition with { X = Math.Clamp(chest.X - _itemsWidth / 2, left, Math.Max(left, right)) - chest.X };
    }

    Vector2? OnScreen(Vector3 place)
    {
        var screen = GlobalDataSets.GetDataSet<DS_Canvas>();
        if (screen.Camera is not { } camera || !ScreenPoints.TryWorldToCanvas(screen.Canvas, place, camera, out var point)) return null;
        _view.Position = point;
        return _view.AnchoredPosition;
    }

    /// <summary>Returns how far the chest moves sideways, so that neither it nor its button covers the unit.</summary>
    float StepAside(Vector2 chest, Vector2 unit, float room)
    {
        var gap = chest - unit;
        if (MathF.Abs(gap.X) > PastUnit) _side = MathF.Sign(gap.X);
        if (MathF.Abs(unit.X + _side * _reach.X) > room) _side = -_side;
        var isClear = MathF.Abs(gap.X) >= _reach.X || MathF.Abs(gap.Y + ButtonShift) >= _reach.Y;
        var wanted = isClear ? 0 : _side * _reach.X - gap.X;
        var step = StepAsideSpeed * Clock.Delta;
        return _stepAside = float.IsNaN(_stepAside) ? wanted : Math.Clamp(wanted, _stepAside - step, _stepAside + step);
    }

    void BorrowPictures(DS_ItemBox box)
    {
        if (box.ChestDisplayBlueprint?.GetComponent<AS_ChestDisplay>() is not { } display) return;
        if (display.OpenedChestImage is { } opened) _chestOpened.Sprite = opened.Sprite;
        if (display.ClosedChestImage is { } closed) _chestClosed.Sprite = closed.Sprite;
    }

    void Clear()
    {
        if (!_view.IsAlive()) return;
        Tweens.Kill(_view);
        foreach (var slot in _chestItemsUI) slot.Deactivate();
        _chestClosed.sceneObject.SetActive(true);
        _chestOpened.sceneObject.SetActive(false);
        _openButton.sceneObject.SetActive(true);
        _nameplate.SetActive(false);
        _confetti.SetActive(false);
        _view.sceneObject.SetActive(false);
    }
}

/// <summary>An item from the chest, with its count.</summary>
public class InGameObtainedItem : CoreActor
{
    [Authored] SceneObject _cardIconObject;
    [Authored] Label _givenItemCount;

    public void Activate(ItemKeyProvider itemKey, int givenCount)
    {
        sceneObject.SetActive(true);
        _givenItemCount.Text = "+" + ((long)givenCount).FormatNumber();
        _cardIconObject.SetActive(DS_PlayerLogic.GlobalSingle.BombUpgradeCardList.KeyDictionary.ContainsKey(itemKey.Key));
        InitializeIfNot();
        this.GetVariable<ItemKeyProvider>().Value = itemKey;
        BeginIfNot();
    }

    public void Deactivate()
    {
        if (IsRunning) StopIfNot();
        sceneObject.SetActive(false);
    }
}
