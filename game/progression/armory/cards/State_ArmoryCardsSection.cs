namespace Blastrix;

/// <summary>Writes how many of the armory's bombs are unlocked, as in 3/8.</summary>
public class State_ArmoryCardsSection : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();
    [Authored] Label[] _unlockCountTexts = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        Write();
        // The cards arrive only once their blueprint has loaded.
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
