/*
 * Fills an AI unit's inventory when the state is entered. The unit's data set holds the fixed
 * items, the list to draw from and the factors; the manifest installs that data set on the actor,
 * which must happen before the state reads it.
 */
namespace Blastrix;

/// <summary>Gives an AI unit its initial items.</summary>
public class State_BrixAI_InitialDictionary : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IInventory> _inventory = new();
    [Authored, Resolved] DSGetter<DS_BrixAI_InitialInventory> _initialInventory = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var kit = _initialInventory.Required;
        if (kit.InitialInventory.Count == 0) return;
        // Shuffling a copy keeps the list in the data set in its own order.
        var drawn = kit.RandomGivenInventory.ToList();
        drawn.Shuffle();
        // Take accepts a number greater than the list's length and then gives all of it.
        foreach (var pack in kit.InitialInventory.Concat(drawn.Take(kit.RandomGivenCount)))
        {
            // With a count of 10, a multiplier of 2 and both randomness values at 0.1, the result
            // lies between 16.2 and 24.2 before rounding.
            var count = pack.Count * Spread(pack.Randomness) * kit.Multiplier * Spread(kit.Randomness);
            // This replaces the count, so if a drawn item has the same key as a fixed one, the
            // drawn count remains.
            _inventory.Required.SetItemCount(pack.ItemKey, count.RoundToInt(), saveImmediately: false);
        }
        FinishIfNot();
    }

    static float Spread(float randomness) => Chance.Range(1 - randomness, 1 + randomness);
}

/// <summary>
/// An AI unit's initial items: all of one list and a few of another. Each randomness is the maximum variation of a count, as a share.
/// </summary>
public class DS_BrixAI_InitialInventory : DataSet
{
    public class AIInitialInventoryPack
    {
        public float Randomness;
        [Authored] ItemKeyProviderCountPack _countPack = new();

        public int Count => _countPack.Count;
        public ItemKeyProvider ItemKey => _countPack.ItemKey;
    }

    public List<AIInitialInventoryPack> InitialInventory = [];
    public List<AIInitialInventoryPack> RandomGivenInventory = [];
    public int RandomGivenCount = 1;
    public float Randomness = 0.1f;
    public float Multiplier = 1;
}

public class MNF_BrixAI_InitialInventory : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BrixAI_InitialInventory> _installer = new();

    public override void OnInstallManifestData(IActor? actor) => _installer.InstallField(actor);
}
