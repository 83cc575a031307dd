namespace Blastrix;

/// <summary>Refills the fuel pockets if fuel was lost on the way home, so that there is always enough for the rocket.</summary>
public class Actor_MakeSureEnoughFuelExistForRocket : Actor
{
    [Authored] DSGetter<IInventory> _mineInventory = new();

    protected override void OnBegin()
    {
        base.OnBegin();
        var required = RocketProgress.RequiredFuel;
        var missing = required.Count - RocketProgress.Fuel - _mineInventory.GetDataSet(this)!.GetItemCount(required.ItemKey.Key);
        if (missing <= 0) return;

        var pockets = GetComponentInParent<State_RunMapPlaces>()!.PreparePlaces<Actor_FluidGroup>();
        var existing = pockets.Sum(pocket => pocket.DropsLeft);
        if (existing >= missing) return;
        Log.Error($"Not enough fluid exist in the scene to collect for rocket launch! Existing: {existing}, Required: {missing}, Will add missing amount.", this);
        Log.Warning($"Adding {missing - existing} more fluid to the first fluid actor.", this);
        Refill(pockets, missing - existing);
    }

    static void Refill(List<Actor_FluidGroup> pockets, int drops)
    {
        foreach (var saved in pockets.Select(pocket => pocket.GetDataSet<DS_FluidGroupControlPersistent>()))
        {
            for (var i = 0; i < saved.FluidCollected.Length && drops > 0; i++)
                if (saved.FluidCollected[i]) (saved.FluidCollected[i], drops) = (false, drops - 1);
            saved.SaveData(null);
            if (drops == 0) return;
        }
    }
}
