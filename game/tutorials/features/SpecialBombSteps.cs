/*
 * Takes the player from buying the first special bomb to using it, driven by
 * Progress.SpecialBombStage. During BuyBomb, the menu step points at the armory tab and the armory
 * step at the price. The purchase sets UseBomb, after which the menu step points back at the
 * release tab. In a run, one step points at the inventory and another at the bomb inside it.
 * Selecting the bomb sets Completed when that last step is cleaned up.
 */
namespace Blastrix;

/// <summary>Points at the armory for the first special bomb, and back at the release page after the purchase.</summary>
public class State_MenuPanel_BuyBombTutorial() : ArmoryTabLessonState(StepName, "BuyBomb")
{
    public const string StepName = "SpecialBomb_Buy_Menu";

    protected override bool IsDue => Progress.SpecialBombStage == SpecialBombTutorialStage.BuyBomb;

    protected override IEnumerator Lead()
    {
        while (Progress.SpecialBombStage == SpecialBombTutorialStage.BuyBomb)
        {
            PointAtArmory("New Special Bomb\navailable!");
            yield return Wait.Frame;
        }

        // Subscribed after the purchase, because before it, opening the release page must not end
        // the step: PointAtArmory needs that page.
        Pages.onOpeningChanged += OnOpeningChanged;
        while (!Pages.Shows(_releasePanelKey))
        {
            if (Step.MayFocus) Step.Point(Menu.TabOf(_releasePanelKey), MenuTabs.FocusSize);
            yield return Wait.Frame;
        }
    }

    /// <summary>
    /// Also runs if the bomb was not bought. Removing a handler that was not added has no effect.
    /// </summary>
    protected override void Restore() => Pages.onOpeningChanged -= OnOpeningChanged;

    // At once, so that the release page can start its own tutorials.
    void OnOpeningChanged(IActor? group, IActor? old, IActor? opening)
    {
        if (opening?.ActorID == _releasePanelKey.ID) End();
    }
}

/// <summary>Base class for steps on the armory's cards.</summary>
public abstract class ArmoryLessonState(LessonStep step) : LessonStepState(step)
{
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _armoryPanel = new();

    protected bool AreCardsSpawned =>
        _armoryPanel.Required.ActorItemKeyDictionary.Count == DS_PlayerLogic.GlobalSingle.ArmoryItems.KeyDictionary.Count;

    protected Actor? CardOf(ItemKeyProvider bomb) => _armoryPanel.Required.ItemKeyProviderActorDictionary.GetValueOrDefault(bomb);

    /// <summary>
    /// Uses the first entry of cost pack 0 and takes its count as coins. Coins are raised to the
    /// price, not added: with a price of 50, 30 become 50 and 80 stay 80. Without a price, nothing
    /// changes.
    /// </summary>
    protected static void TopUpToPriceOf(ItemKeyProvider bomb)
    {
        if (bomb.TryGetDataSet<BuyAbleItemDataset>(out var goods) && goods.GetBuyCostPack(0).FirstOrDefault() is { } price)
            TopUp(DS_BlastrixCurrencyProvider.CoinKey, price.Count, save: false);
    }
}

/// <summary>Points at the price of the first special bomb, which the player can always afford.</summary>
public class State_ArmoryPanel_BuyBombTutorial() : ArmoryLessonState(new("SpecialBomb_Buy_ArmoryPanel", TutorialRunStage.Menu))
{
    const string Text = "Click here to buy your first Special Bomb! It will be worth every penny!";
    static readonly Vector2 _focusSize = new(200, 100);

    /// <summary>Free until the player can upgrade bombs.</summary>
    [Authored] RectTransform _captionPlace;

    protected override bool IsDue => Progress.SpecialBombStage == SpecialBombTutorialStage.BuyBomb;

    protected override IEnumerator MainRoutine()
    {
        // This step names no earlier steps, so the menu step's focus would count as another
        // tutorial's and make MayFocus false.
        Tutorial.RemoveTutorial(State_MenuPanel_BuyBombTutorial.StepName);
        Step.Begin(isFocused: false);
        do yield return Wait.Frame;
        while (!AreCardsSpawned);

        var bomb = Tutorial_SpecialBomb.Bomb;
        // Leaving here keeps the stage at BuyBomb, so the step is due again at the next entry.
        if (CardOf(bomb) is not { } card || !Step.MayFocus) yield break;
        TopUpToPriceOf(bomb);
        var owned = Inventory.GetItemCount(bomb);
        yield return Wait.Frame;

        // The player may already carry the maximum number. Then there is no buy button.
        var button = card.GetDataSet<DS_ItemDisplayBuyAble>().NormalBuyButtons[0];
        // A player without the bomb is kept waiting even while the button is inactive. One who has
        // some moves on without a purchase when the button is gone.
        while (Inventory.GetItemCount(bomb) == owned && (button.IsActiveAndEnabled || owned == 0))
        {
            Step.Point(button.transform, _focusSize, Text, captionPlace: _captionPlace);
            yield return Wait.Frame;
        }
        Log.Info("Special Bomb bought, count: " + Inventory.GetItemCount(bomb));
        TopUp(bomb, Tutorial_SpecialBomb.TrialCount, save: true);
        // Ends the first loop of the menu step, which runs at the same time.
        Progress.SpecialBombStage = SpecialBombTutorialStage.UseBomb;
    }
}

/// <summary>Points at the inventory when the default bombs have run out or become too weak.</summary>
public class State_InGamePanel_UseSpecialBomb() : LessonStepState(new(StepName, TutorialRunStage.InGame))
{
    public const string StepName = "SpecialBomb_Buy_InGamePanel";
    const string Text = "You have a special bomb ready to use! Select it from your inventory to use it.";
    const float PatienceSeconds = 1.5f;

    [Authored, Resolved] DSGetter<DS_InGamePanel> _inGamePanel = new();
    [Authored] Vector2 _inventoryButtonFocusSize = new(260, 520);

    protected override bool IsDue => Progress.SpecialBombStage == SpecialBombTutorialStage.UseBomb;

    protected override IEnumerator MainRoutine()
    {
        Step.Begin(isFocused: false);
        // Two separate totals, neither of which is reset: one second without bombs and one second
        // of weakness do not add up to the limit. Frames before the end of the first run, or
        // without a default bomb, count for neither.
        var (idle, tooWeak) = (0f, 0f);
        while (IsDue && idle < PatienceSeconds && tooWeak < PatienceSeconds)
        {
            yield return Wait.Frame;
            if (!IsFirstRunOver || BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb is not { } defaultBomb) continue;
            if (Inventory.GetItemCount(defaultBomb) == 0) idle += Clock.Delta;
            else if (DS_PlayerLogic.GlobalSingle.PowerUpgradeEverNeededInLastRun) tooWeak += Clock.Delta;
        }

        while (IsDue)
        {
            // Checked in each frame, because another tutorial can take the screen at any time.
            // Hide keeps the step registered and forgets the target, so a later Point shows the
            // hand again.
            if (Tutorial_SpecialBomb.IsUsableHere && Step.MayFocus)
                Step.Point(_inGamePanel.Required.InventoryFocusTransform!, _inventoryButtonFocusSize, Text);
            else Step.Hide();
            yield return Wait.Frame;
        }
    }
}

/// <summary>Points at the special bomb in the inventory. Selecting it completes the tutorial.</summary>
public class State_InventoryPanel_UseBombTutorial() : LessonStepState(new("SpecialBomb_Buy_InventoryPanel", TutorialRunStage.InGame))
{
    static readonly Vector2 _focusSize = new(200, 400);

    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();

    protected override bool IsDue => Progress.SpecialBombStage == SpecialBombTutorialStage.UseBomb && Tutorial_SpecialBomb.IsUsableHere;

    protected override IEnumerator MainRoutine()
    {
        Step.Begin(isFocused: false);
        yield return Wait.Frame;
        // Nothing in this loop changes the stage. Usually the closing panel stops it, and Restore
        // then decides. The card is looked up in each frame, so it may appear late.
        while (Progress.SpecialBombStage == SpecialBombTutorialStage.UseBomb)
        {
            if (_itemDisplays.Required.ItemKeyProviderActorDictionary.TryGetValue(Tutorial_SpecialBomb.Bomb, out var card))
                Step.Point(card.transform, _focusSize);
            yield return Wait.Frame;
        }
    }

    // Selecting a bomb closes the inventory.
    protected override void Restore()
    {
        // With another bomb selected, or no unit, the stage stays at UseBomb and the lesson can
        // return. Completed also ends the loop of the step that points at the inventory.
        if (BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset is { } unit && unit.SelectedBombKey == Tutorial_SpecialBomb.Bomb)
            Progress.SpecialBombStage = SpecialBombTutorialStage.Completed;
    }
}
