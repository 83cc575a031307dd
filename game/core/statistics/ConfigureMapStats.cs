/*
 * Keeps the saved map statistics pointed at the right entries: injection selects those of the maps
 * already active or requested, and the change events of the map data then reselect them. Saving
 * happens on the save event, on pause and on destruction, but only with an active map. Destruction
 * also undoes the registrations.
 */
namespace Blastrix;

/// <summary>Selects the statistics of the active and the requested map, and saves them.</summary>
public class ConfigureMapStats : AmbrelApplicationBehaviour
{
    [Authored] EventField _saveEvent = new();
    DS_MapStatPersistent _mapStatPersistent = null!;
    DS_MapLoad? _mapLoad;
    ItemKeyProvider? _mapToBeSavedOnExit;

    public override void OnApplicationInjected(bool wasInjected)
    {
        base.OnApplicationInjected(wasInjected);
        _mapLoad = DS_MapLoad.GlobalSingle;
        _mapStatPersistent = GlobalDataSets.GetDataSet<DS_MapStatPersistent>();
        // The events report only later changes, so the current maps are passed through the
        // handlers by hand.
        OnActiveMapChanged(null, _mapLoad.ActiveMap);
        OnRequestedMapChanged(null, _mapLoad.RequestedMap);
        _mapLoad.onActiveMapChanged += OnActiveMapChanged;
        _mapLoad.onRequestedMapChanged += OnRequestedMapChanged;
        _saveEvent.Register(null, OnSaveEvent);
    }

    protected override void WhenPaused(bool isPaused)
    {
        if (isPaused && _mapToBeSavedOnExit is not null) _mapStatPersistent.SaveStats();
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        // Null until injection, and then nothing has been registered or selected.
        if (_mapLoad is null) return;
        if (_mapToBeSavedOnExit is not null) _mapStatPersistent.SaveStats();
        _saveEvent.Unregister(null, OnSaveEvent);
        _mapLoad.onActiveMapChanged -= OnActiveMapChanged;
        _mapLoad.onRequestedMapChanged -= OnRequestedMapChanged;
    }

    void OnActiveMapChanged(ItemKeyProvider? oldKey, ItemKeyProvider? newMap)
    {
        // A null map keeps the last selection but, through the field below, turns off saving on
        // pause and destruction.
        if (newMap is not null) _mapStatPersistent.ActiveMapStat = _mapStatPersistent.GetOrAddStat(newMap);
        _mapToBeSavedOnExit = newMap;
    }

    void OnRequestedMapChanged(ItemKeyProvider? oldKey, ItemKeyProvider? newMap)
    {
        if (newMap is not null) _mapStatPersistent.RequestedMapStat = _mapStatPersistent.GetOrAddStat(newMap);
    }

    void OnSaveEvent(EventArgs args)
    {
        if (_mapLoad!.ActiveMap is not null) _mapStatPersistent.SaveStats();
    }
}
