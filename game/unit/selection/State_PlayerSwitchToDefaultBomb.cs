namespace Blastrix;

/// <summary>Selects the default bomb again when the last special bomb of a kind has been used.</summary>
public class State_PlayerSwitchToDefaultBomb : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Blastrix> _playerBombDataset = new();
    [Authored, Resolved] DSGetter<IInventory> _inventory = new();
    [Authored] EventField _bombSwitchedEvent = new();
    /// <summary>Bombs whose requester has this tag are ignored.</summary>
    [Authored] GenericKey _skillGK;

    public ItemKeyProvider? DefaultBomb => Unit.DefaultBomb;
    DS_Blastrix Unit => _playerBombDataset.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        Unit.onBlastrixUsedUsableItem += BombUsed;
        UntilExit(() => Unit.onBlastrixUsedUsableItem -= BombUsed);
    }

    void BombUsed(BlastrixUseBombRequestArgs use)
    {
        if (use.Requester?.ContainsTag(_skillGK.ID) == true) return;
        if (use.UsedBombItemKeyProvider is not { } bomb || bomb == DefaultBomb || _inventory.Required.GetItemCount(bomb) > 0) return;
        if (bomb.GetDataSet<DS_BlastrixUsableItem>().ConsumeOnUse) StartRoutine(SwitchAfterEndOf(bomb));
    }

    IEnumerator SwitchAfterEndOf(ItemKeyProvider bomb)
    {
        while (Unit.ActiveUsableInstance.IsAlive()) yield return null;
        // In the meantime, the player may have selected another one, or a boss fight may have lent its gun.
        if (Unit.SelectedBombKey == bomb && Unit.TrySetSelectedBombKey(DefaultBomb)) _bombSwitchedEvent.Raise(Actor);
    }
}
