namespace Blastrix;

/// <summary>
/// Shows a progress bar of the cards for a bomb's next upgrade. It only says that the upgrade is ready, and shows the mark for that, once
/// the player has used a special bomb, because until then the armory sells no upgrades.
/// </summary>
public class ACM_BombCardProgress : BombLevelBehaviour
{
    [Authored] Progressor _bar;
    [Authored] Label _text;
    [Authored] SceneObject _upgradeMark;

    protected override void OnBombChanged() => Show(isAnimated: false);
    protected override void OnLevelChanged() => Show(isAnimated: true);
    protected override void OnFundsChanged() => Show(isAnimated: true);

    void Show(bool isAnimated)
    {
        if (Upgrades is not { } upgrades) return;
        var cards = Inventory.GetItemCount(upgrades.CardCost().RequiredItemKey);
        var needed = upgrades.IsMaxLevel(Inventory) ? 0 : upgrades.CardCost().UpgradeCost(Level, 1);
        var canUpgrade = GlobalDataSets.GetDataSet<DS_TutorialPersistent>().SpecialBombStage == SpecialBombTutorialStage.Completed;
        _upgradeMark.SetActive(canUpgrade);
        _text.Text = upgrades.IsMaxLevel(Inventory) ? "Max"
            : cards >= needed && canUpgrade ? "Ready" : needed > 0 ? $"{cards}/{needed}" : $"{cards}";
        _bar.SetValue(needed > 0 ? Math.Min(1, cards / (float)needed) : 1, isAnimated);
    }
}
