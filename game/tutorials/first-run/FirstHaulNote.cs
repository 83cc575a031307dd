namespace Blastrix;

/// <summary>Shows the bonus that is paid for the first haul, so that the first upgrade can be bought.</summary>
public class FirstHaulNote : Component
{
    [Authored] DSGetter<IInventory> _haul = new();
    [Authored] ItemRepresentationList _ores;
    [Authored] ItemKeyProvider _currency;
    [Authored] Label _text;

    protected override void WhenEnabled()
    {
        var isFirst =
            GlobalDataSets.GetDataSet<DS_TutorialPersistent>().InitialStage is InitialTutorialStage.Rebase or InitialTutorialStage.SellAll;
        var paid = Math.Max(FirstRunState.NextCost(BRIXPlayerHelper_Upgrade.PowerKey),
            FirstRunState.NextCost(BRIXPlayerHelper_Upgrade.CountKey));
        var bonus = paid - DefaultPlayerInventory.GetItemCount(_currency) - Worth();
        _text.Text = isFirst && bonus > 0 ? $"+{bonus} bonus for\nyour first haul" : "";
    }

    int Worth()
    {
        var haul = _haul.GetDataSet(null)!;
        return _ores.KeyDictionary.Values.Sum(
            ore => ore.GetDefaultKeeperItemContext().GetDataSet<SellAbleItemDataset>().GetPrice(haul.GetItemCount(ore), 1));
    }
}
