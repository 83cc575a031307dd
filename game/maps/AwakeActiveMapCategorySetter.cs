namespace Blastrix;

public enum MapSaveFileSuffix { None = 0, Resources = 1 }

/// <summary>Makes the actor on its object save to the map's own file.</summary>
public class AwakeActiveMapCategorySetter : Component
{
    [Authored] DSGetter<InventoryRepresentationKeeper> _repKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] MapSaveFileSuffix _suffixType;
    Actor? _actor;

    protected override void WhenCreated()
    {
        _actor = GetComponent<Actor>();
        // The map's places get its category when they are cloned, so their data can be read before they are active.
        if (_actor!.IsInitialized && _actor.CategoryID == "")
            Log.Error("The actor has already loaded its data from another file. List it after this component.", this);
        _actor.onBeforePrepareData += OnBeforePrepareData;
    }

    protected override void WhenDestroyed()
    {
        if (_actor.IsAlive()) _actor.onBeforePrepareData -= OnBeforePrepareData;
    }

    void OnBeforePrepareData(IDataSetContext context)
    {
        try
        {
            var map = DS_MapLoad.GlobalSingle.CurrentMap;
            var category = _repKeeper.GetDataSet(context)![map!.Key].GetDataSet<DS_MapItem>().ActorsCategoryID;
            context.CategoryID = _suffixType == MapSaveFileSuffix.None ? category : $"{category}-{_suffixType}";
        }
        catch (Exception error) { Log.Exception(error, this); }
    }
}
