/*
 * Ties a chamber's props to their saved health. A prop's id is its position in the sequence of all
 * setup entries, and it is the key in PropHealths and in the prop dictionary as well as the ID the
 * prop reports damage with. Reordering the entries would therefore give saved healths to other
 * props. Reported healths are kept in memory, and SaveData is called on exit and on a map reset.
 */
namespace Blastrix;

/// <summary>Creates a chamber's props with their saved health, saves changes, and repairs them when the map is reset.</summary>
public class State_InterLayerCommon : MonoStateComponent, IResetWithMap
{
    [Authored, Resolved] DSGetter<DS_InterLayer> _interLayer = new();
    [Authored, Resolved] DSGetter<DS_InterLayerPersistent> _interLayerPersistent = new();
    [Authored, Resolved] DSGetter<DS_IDActorDictionary> _propDictionary = new();
    /// <summary>Resolved on each prop.</summary>
    [Authored] DSGetter<INumericAttribute> _healthAttribute = new();
    [Authored] EventField<int, float> _propHealthChanged = new();
    [Authored] EventField<ResetMapRequestArgs> _resetMap = new();

    public bool LockActive => _interLayer.Required.LockRequestingActors.Count > 0;
    Dictionary<int, float> Healths => _interLayerPersistent.Required.PropHealths;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_resetMap, OnResetMap);
        RegisterToEventField(_propHealthChanged, OnPropHealthChanged);
        StartRoutine(CreateProps());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        foreach (var (_, prop) in _propDictionary.Required) Hide(prop);
        _interLayerPersistent.Required.SaveData(null);
    }

    public void ResetWithMap()
    {
        // Also drops the ids of broken props that were not created this time. CreateProps gives
        // them full health, 1, on the next entry.
        Healths.Clear();
        foreach (var (id, prop) in _propDictionary.Required)
        {
            // Stopped first, because BeginIfNot would not restart a prop that is still running.
            Hide(prop);
            Begin(prop, id, Healths[id] = 1);
        }
        _interLayerPersistent.Required.SaveData(null);
    }

    void OnResetMap(EventArgs _, ResetMapRequestArgs request) => ResetWithMap();
    void OnPropHealthChanged(EventArgs _, int id, float health) => Healths[id] = health;

    IEnumerator CreateProps()
    {
        var props = _propDictionary.Required;
        props.Clear();
        var id = 0;
        foreach (var setup in _interLayer.Required.PropInstantiateSetups)
            foreach (var entry in setup.InstantiateData)
            {
                // Keeps a saved value and adds 1 for a new prop. A saved 0.4 is restored, while a
                // saved 0 creates no prop.
                Healths.TryAdd(id, 1);
                if (Healths[id] > 0)
                {
                    entry.Instantiate(setup.transform);
                    if (entry.ActorInstance is { } prop) Begin(props[id] = prop, id, Healths[id]);
                }
                yield return Wait.Frame;
                // Counts broken props too. If prop 1 of 0, 1 and 2 is broken, the last one still
                // gets id 2 and its own health.
                id++;
            }
    }

    void Begin(Actor prop, int id, float health)
    {
        prop.UserActor = Actor;
        prop.InitializeIfNot();
        // Several props can have the same blueprint, so number them here.
        prop.TryGetDataSet<DS_BreakableProp>()?.ID = id;
        // Set after initialization and before the start, so that the prop begins with its saved
        // health.
        _healthAttribute.GetDataSet(prop)!.Current = health;
        prop.sceneObject.SetActive(true);
        prop.BeginIfNot();
    }

    static void Hide(Actor prop)
    {
        // A prop can be destroyed while the dictionary still lists it.
        if (!prop.IsAlive()) return;
        prop.StopIfNot();
        prop.sceneObject.SetActive(false);
    }
}
