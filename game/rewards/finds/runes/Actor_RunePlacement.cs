/*
 * Goes through the list of rune placements once when it begins, and sets up a box at the given
 * depth for each that has a rune, belongs to the active map and is not unlocked yet.
 */
namespace Blastrix;

/// <summary>Places a box for each rune of the current map that is still locked.</summary>
public class Actor_RunePlacement : MapFindSpawner
{
    [Authored] SceneObject _runeBlueprint;

    protected override void OnBegin()
    {
        base.OnBegin();
        foreach (var placement in DS_RuneGlobal.GlobalSingle.RunePlacementDataList)
        {
            if (placement.RuneKey is not { } rune || placement.FoundMap != DS_MapLoad.GlobalSingle.ActiveMap) continue;
            if (rune.GetDataSet<DS_LockedItem>().IsUnlocked) continue;

            var box = Place(_runeBlueprint, placement.PlacedDepth, "RuneBoxActor_" + rune.name.Replace("Rune_", "").Replace("_ItemKP", ""));
            // The order matters: initializing publishes the two variables set next, and beginning
            // reads the rune.
            box.InitializeIfNot();
            box.GetVariable<ItemKeyProvider>().Value = rune;
            box.GetDataSet<BoolVar>().Value = !placement.IsDirectUnlock;
            box.BeginIfNot();
        }
    }
}
