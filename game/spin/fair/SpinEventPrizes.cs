/*
 * Pays out and draws the prizes on the reels of the fair. State_BlastrixSpinCollectGridMidLine
 * reads the middle row from the grid and either finishes after a short wait or raises two events
 * on each prize, saves and finishes. State_BlastrixSpinItemDisplayControl draws one prize from its
 * DS_SpinItemDisplay, the same kind of data set whose ItemGiver the payout compares. SpinItemDummy
 * depends on neither and draws a random prize.
 */
namespace Blastrix;

/// <summary>Pays the middle row if it shows three of a kind.</summary>
public class State_BlastrixSpinCollectGridMidLine : MonoStateComponent
{
    const float SecondsWithoutWin = 0.1f;

    [Authored, Resolved] DSGetter<DS_GridXYSystem> _gridXY = new();
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    /// <summary>Raised on each prize first. It gives the player its items.</summary>
    [Authored] EventField _spinItemPopStartEvent = new();
    /// <summary>Raised on each prize after <see cref="_popDelay"/>.</summary>
    [Authored] EventField _collectEvent = new();
    /// <summary>In seconds: between the two events, and after them.</summary>
    [Authored] float _popDelay, _popingEndDelay;
    [Authored] ParticleSystem _collectParticle;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(PopRoutine());
        // Leaving the state during one of the waits ends the routine there, so it raises no
        // further events.
        UntilExit(StopAllRoutines);
    }

    IEnumerator PopRoutine()
    {
        var (grid, spin) = (_gridXY.Required, _spin.Required);
        List<IActor> prizes = [];
        // Integer division picks the middle: a height of 3 gives row 1, the same Height / 2 that
        // SpinEventRules fills. Cells without an occupying actor are passed over.
        for (var x = 0; x < grid.Width; x++)
            if (grid.GetGridObject(x, grid.Height / 2) is { Actor: not null, GridSlot.OccupiedActor: { } display }) prizes.Add(display);

        // The keys of the givers are compared. A, A, A leaves one distinct key and pays; A, B, A
        // leaves two and ends here.
        if (prizes.Select(prize => prize.GetDataSet<DS_SpinItemDisplay>().ItemGiver?.Key).Distinct().Count() > 1)
        {
            yield return Wait.Seconds(SecondsWithoutWin);
            FinishIfNot();
            yield break;
        }

        spin.IsCollecting = true;
        foreach (var prize in prizes) _spinItemPopStartEvent.Raise(prize);
        yield return Wait.Seconds(_popDelay);
        _collectParticle.Play();
        foreach (var prize in prizes) _collectEvent.Raise(prize);
        // The first event has already given the items, so one save covers the whole row.
        DefaultPlayerInventory.SaveData();
        yield return Wait.Seconds(_popingEndDelay);
        spin.IsCollecting = false;
        FinishIfNot();
    }
}

/// <summary>Shows a prize of the fair on the reels. Handfuls and buckets of coins have their own pictures.</summary>
public class State_BlastrixSpinItemDisplayControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_SpinItemDisplay> _spinItemDisplay = new();
    [Authored] SceneObject _coinTier_2_Container, _coinTier_3_Container, _iconContainer;

    protected override void OnEnter()
    {
        base.OnEnter();
        var (display, settings) = (_spinItemDisplay.Required, DS_SpinEventGlobal.GlobalSingle);
        var (isHandful, isBucket) =
            (display.ItemGiver == settings.CoinGiverItemKey_Medium, display.ItemGiver == settings.CoinGiverItemKey_Large);
        _coinTier_2_Container.SetActive(isHandful);
        _coinTier_3_Container.SetActive(isBucket);
        _iconContainer.SetActive(!isHandful && !isBucket);
        // Without a pack there is nothing to count, so the icons and labels keep what they had.
        if (display.GivenItemCountPack is not { } given) return;
        if (_iconContainer.ActiveSelf)
        {
            var icons = new IconRequester_Images(display.Images, given.Count);
            icons.Request(given.ItemKey);
            UntilExit(icons.Release);
        }
        var text = given.ItemKey.TryGetDataSet<DS_BoostTokenItem>(out var boost) ? $"{boost.TokenDurationInMinutes} minutes"
            : $"{given.ShownCount()}";
        foreach (var label in display.GivenItemCountTexts)
        {
            // The text is set before the scale, because PreferredWidth depends on it. A label 100
            // wide with a text of 160 is scaled to 0.625, while a shorter text stays at 1.
            label.Text = text;
            label.transform.LocalScale = new(Math.Min(1, label.Rect.Size.X / label.PreferredWidth)); // a duration is wider than the reel
        }
    }
}

/// <summary>A winning row that is only drawn: shows another prize each time it is enabled.</summary>
public class SpinItemDummy : Component
{
    [Authored] List<Image> _iconImages = [];
    [Authored] SceneObject _iconContainer, _coin1Container, _coin2Container;
    IconRequester_Images? _iconRequester;

    protected override void WhenEnabled()
    {
        // The first matching case wins, so each bound ends a band that starts at the bound before
        // it: 0.12 gives a ticket, 0.3 an item from the armory, 0.95 the second coin picture. The
        // bounds must keep rising.
        switch (Chance.Value)
        {
            case < 0.1f: SetIcon(DS_BlastrixCurrencyProvider.JokerFuelCellKey); break;
            case < 0.15f: SetIcon(DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey); break;
            case < 0.5f: SetIcon(DS_PlayerLogic.GlobalSingle.ArmoryItems.OwnItems().ToArray().GetRandom()!); break;
            case < 0.75f: SetIcon(DS_BlastrixCurrencyProvider.CoinKey); break;
            case < 0.9f: SetContainerActive(_coin1Container); break;
            default: SetContainerActive(_coin2Container); break;
        }
    }

    /// <summary>
    /// The requester itself is kept for the next icon. It is null if only coin pictures have been
    /// drawn so far.
    /// </summary>
    protected override void WhenDisabled() => _iconRequester?.Release();

    void SetContainerActive(SceneObject container)
    {
        foreach (var other in (ReadOnlySpan<SceneObject>)[_iconContainer, _coin1Container, _coin2Container])
            other.SetActive(other == container);
    }

    void SetIcon(ItemKeyProvider item)
    {
        SetContainerActive(_iconContainer);
        _iconRequester ??= new(_iconImages, 0);
        _iconRequester.Request(item);
    }
}
