/*
 * Animates an owned/needed card count on a reward display. Evaluate remembers the label colours
 * and calls Play, which finds the bomb that the item refers to, reads the player's cards and the
 * upgrade cost, and starts the counting routine. Play stops a running count first, so it can be
 * called again.
 */
namespace Blastrix;

/// <summary>For bomb cards: counts up from the cards that the player already had, and shows how many the next upgrade needs.</summary>
public class State_ObtainedItemBombCard : ItemKeyOwnerBaseState
{
    const float BaseDurationPerCard = 0.15f, MinDurationPerCard = 0.02f, IncrementScaleFactor = 0.5f, MaxDuration = 3;
    const float PunchScaleAmount = 0.1f, PunchScaleDuration = 0.1f;

    [Authored, Resolved] DSGetter<DS_ObtainedItemDisplay> _obtainedItemDisplay = new();
    [Authored] Label[] _upgradeCardCostTexts = [];
    readonly Dictionary<Label, Color> _initialTextColors = [];

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
    }

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        // TryAdd keeps the first colour seen, so evaluating again during a colour pulse does not
        // store the tinted one.
        foreach (var text in _upgradeCardCostTexts) _initialTextColors.TryAdd(text, text.Color);
        Play();
    }

    public void Play()
    {
        StopAllRoutines();
        if (IsEmpty || !_itemKeyDataset.Value.TryGetDataSet<IVar<ItemKeyProvider>>(out var bomb) || !bomb.Value.IsAlive()) return;
        if (!bomb.Value.TryGetDataSet<UpgradeAbleItemDataset>(out var upgrades)) return;

        var inventory = DefaultPlayerInventory.Data;
        var cardCost = upgrades.GetUpgradeCostPacksOfGivenAlternative(0)[1];
        var owned = inventory.GetItemCount(cardCost.RequiredItemKey);
        var needed = cardCost.UpgradeCost(upgrades.GetUpgradeLevel(inventory), 1);
        // The inventory count is taken to include the reward already: with 12 cards owned and 5
        // given, the text counts from 7 to 12.
        StartRoutine(DoCardCountAnimation(owned - _obtainedItemDisplay.Required.GivenItemCount, owned, needed, initialDelay: 1));
    }

    /// <summary>
    /// The time per card shrinks as the gain grows: 10 cards give 0.15 * e^-0.5, about 0.09 s each,
    /// while 100 cards would give about 0.001 s and are held at 0.02 s.
    /// </summary>
    public static float GetDurationPerCard(float increment) => increment <= 0
        ? BaseDurationPerCard
        : MathF.Max(MinDurationPerCard, BaseDurationPerCard * MathF.Exp(-IncrementScaleFactor * increment / 10));

    /// <summary>
    /// The whole count lasts between 1 and 3 seconds. Ten cards would need 0.91 s and are stretched
    /// to 1 s, or 0.1 s a step; 200 cards would need 4 s and are cut to 3 s, or 0.015 s a step.
    /// </summary>
    IEnumerator DoCardCountAnimation(int startCount, int endCount, int maxCardCount, float initialDelay)
    {
        ShowCount(startCount, maxCardCount);
        var increment = endCount - startCount;
        if (increment <= 0) yield break;
        yield return Wait.Seconds(initialDelay);

        // Use the clock, because a step can be shorter than a frame.
        var step = Math.Clamp(GetDurationPerCard(increment) * increment, 1, MaxDuration) / increment;
        var (began, shown) = (Clock.RealNow, startCount);
        while (shown < endCount)
        {
            yield return Wait.Frame;
            // A slow frame can skip numbers: 0.25 s into steps of 0.1 s the text shows startCount
            // + 2. Min keeps a late frame from passing endCount.
            var count = Math.Min(endCount, startCount + (int)((Clock.RealNow - began) / step));
            if (count == shown) continue;
            ShowCount(shown = count, maxCardCount);
            foreach (var text in _upgradeCardCostTexts) PlayTextIncrementAnimation(text);
        }
        yield return Wait.Seconds(step);
        ShowCount(endCount, maxCardCount);
    }

    void ShowCount(int count, int maxCardCount)
    {
        foreach (var text in _upgradeCardCostTexts)
        {
            // Stops a punch that is still running and resets the scale, so that quick steps do not
            // add up to a larger text.
            Tweens.Kill(text.transform);
            text.transform.LocalScale = Vector3.One;
            text.Text = $"{count}/{maxCardCount}";
        }
    }

    void PlayTextIncrementAnimation(Label text)
    {
        // Uses the remembered colour, not the current one, so overlapping pulses still return to
        // the initial colour.
        var color = _initialTextColors[text];
        text.transform.PunchScale(new(PunchScaleAmount), PunchScaleDuration);
        Tweens.Kill(text);
        text.ColorTo(Color.Lerp(color, new(0, 1, 0), 0.25f), PunchScaleDuration).Then(() => text.ColorTo(color, PunchScaleDuration));
    }
}
