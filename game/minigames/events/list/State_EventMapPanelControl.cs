namespace Blastrix;

/// <summary>Shows a card for each scheduled event: the current one in its own place, the others in a list.</summary>
public class State_EventMapPanelControl : MonoStateComponent
{
    static readonly Wait _check = Wait.RealSeconds(1);

    [Authored] AssetReference<SceneObject> _prefab = new();
    [Authored] Transform _spawnParent;
    [Authored] Transform _currentParent;
    readonly List<Actor> _spawnList = [];
    IEventMapProvider _provider = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _provider = GlobalServices.GetService<IEventMapProvider>();
        StartRoutine(ShowCards());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        RemoveCards();
        _prefab.ReleaseAsset();
    }

    IEnumerator ShowCards()
    {
        var load = _prefab.LoadAsset();
        while (!load.IsDone) yield return null;
        if (load.Result is not { } blueprint)
        {
            Log.Error($"The event card \"{_prefab.RuntimeKey}\" could not be loaded.", this);
            yield break;
        }
        while (true)
        {
            _provider.PrepareEvaluatedEvents();
            RemoveCards();
            var schedule = _provider.GlobalPersistent.EvaluatedEvents;
            for (var i = 0; i < schedule.Count; i++) SpawnCard(blueprint, schedule[i], i);
            do yield return _check;
            while (schedule.Count < 2 || Clock.LocalTime < schedule[1].EventStartTime);
        }
    }

    void SpawnCard(SceneObject blueprint, PersistentEventMapInfo entry, int index)
    {
        if (!HInventoryExtensions.TryGetItemKeyProviderFromItemKey(entry.EventItemKey, out var item)) return;
        var card = Objects.Clone(blueprint, index == 0 ? _currentParent : _spawnParent).GetComponent<Actor>()!;
        card.transform.ResetLocalPosRot();
        card.transform.LocalScale = Vector3.One;
        card.InitializeIfNot();
        card.GetDataSet<IVar<ItemKeyProvider>>().Value = item;
        card.GetDataSet<DS_EventMapDisplay>().Index = index;
        card.BeginIfNot();
        _spawnList.Add(card);
    }

    void RemoveCards()
    {
        foreach (var card in _spawnList)
        {
            card.StopIfNot();
            Objects.Destroy(card.sceneObject);
        }
        _spawnList.Clear();
    }
}
