namespace Blastrix;

/// <summary>Shows how many bombs of the armory are unlocked, such as 3/8.</summary>
public class State_ArmoryCardsSection : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();
    [Authored] Label[] _unlockCountTexts = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        Write();
        // The cards are created later, when their blueprint has loaded.
        _itemDisplays.Required.onChanged += Write;
        UntilExit(() => _itemDisplays.Required.onChanged -= Write);
        FinishIfNot();
    }

    void Write()
    {
        var bombs = _itemDisplays.Required.ItemKeyProviderActorDictionary.Keys;
        _unlockCountTexts.Write($"{bombs.Count(bomb => bomb.GetDataSet<DS_LockedItem>().IsUnlocked)}/{bombs.Count}");
    }
}
