/*
 * Redraws both costs whenever the base class reports a new bomb, a new level or changed funds.
 * Show compares the owned amounts with the price of the next upgrade, writes the labels and then
 * shakes the groups that fall short. Changed funds only update the texts, so collecting coins or
 * cards does not shake the display each time.
 */
namespace Blastrix;

/// <summary>Shows the coins and cards that a bomb's next upgrade costs, and shakes those that are missing.</summary>
public class ACM_BombUpgradeCostTexts : BombLevelBehaviour
{
    [Authored] Label[] _coinCostTexts = [];
    [Authored] Label[] _upgradeCardCostTexts = [];
    [Authored] Color _missingResourceColor = new(1, 0, 0);
    [Authored] SceneObject? _coinCostGroup;
    [Authored] SceneObject? _cardCostGroup;

    protected override void OnBombChanged() => Show(shakes: true);
    protected override void OnLevelChanged() => Show(shakes: true);
    protected override void OnFundsChanged() => Show(shakes: false);

    void Show(bool shakes)
    {
        if (Upgrades is not { } upgrades) return;
        var (coins, coinCost) = Amounts(upgrades.CoinCost());
        var (cards, cardCost) = Amounts(upgrades.CardCost());
        // Coins show the owned amount only while they are short: with a cost of 50, owning 30
        // gives 30/50 and owning 80 gives just 50. Cards always show both numbers.
        if (coins < coinCost) WriteShare(_coinCostTexts, coins, coinCost);
        else _coinCostTexts.Write($"{coinCost}");
        WriteShare(_upgradeCardCostTexts, cards, cardCost);

        // Shaking needs both groups, so leaving out either one turns it off for the two.
        if (_coinCostGroup is null || _cardCostGroup is null) return;
        if (!shakes) return;
        Shake(_coinCostGroup.transform, coins < coinCost);
        Shake(_cardCostGroup.transform, cards < cardCost);
    }

    (int Owned, int Cost) Amounts(UpgradeCostPack pack) => (Inventory.GetItemCount(pack.RequiredItemKey), pack.UpgradeCost(Level, 1));

    /// <summary>Only the first label is coloured: the others may be its shadows.</summary>
    void WriteShare(Label[] labels, int owned, int cost)
    {
        labels.Write($"{owned}/{cost}");
        if (owned >= cost || labels.Length == 0) return;
        var color = _missingResourceColor;
        // Replaces the plain text just written to the first label. The default colour (1, 0, 0)
        // becomes FF0000.
        labels[0].Text = $"<color=#{Byte(color.R):X2}{Byte(color.G):X2}{Byte(color.B):X2}>{owned}</color>/{cost}";

        static int Byte(float channel) => (channel * 255).RoundToInt();
    }

    static void Shake(Transform group, bool isMissing)
    {
        // An interrupted shake would leave the group at a random scale, from which the next one
        // would start. The reset also applies when nothing is missing any more.
        Tweens.Kill(group);
        group.LocalScale = Vector3.One;
        if (isMissing) group.ShakeScale(new(0.2f), 0.5f);
    }
}
