/*
 * Runs a nest made of webs, a reward actor and an enemy spawner. OnInitialize fetches the data
 * sets that the properties require, OnBegin starts the parts and OnStop takes them down. Web
 * health lives by index in the persistent data set: each reported change is copied there and marks
 * the nest as changed. SaveIfChanged writes only when that mark is set, before an inventory save
 * and at the stop.
 */
namespace Blastrix;

/// <summary>A reward behind webs, guarded by a spawner until the reward is taken. The damage to the webs is saved.</summary>
public class Actor_SpiderNest : Actor
{
    [Authored] DSGetter<DS_SpiderNest> _spiderNest = new();
    [Authored] DSGetter<DS_SpiderNestPersistent> _spiderNestPersistent = new();
    [Authored] DSGetter<NumericAttributeDataSet> _webHealth = new();

    bool _isAnyWebHealthChanged;

    public DS_SpiderNest SpiderNest => _spiderNest.Required;
    public DS_SpiderNestPersistent SpiderNestPersistent => _spiderNestPersistent.Required;
    public Actor[] SpiderWebs => SpiderNest.SpiderWebs;
    public List<float> SpiderWebHealths
    {
        get => SpiderNestPersistent.SpiderWebHealths ??= [];
        set => SpiderNestPersistent.SpiderWebHealths = value;
    }

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _spiderNest.GetDataSet(this);
        _spiderNestPersistent.GetDataSet(this);
        SpiderNest.EnemySpawner?.InitializeIfNot();
        // Set before the reward initializes, so that it does so under an ID derived from this
        // nest's.
        SpiderNest.RewardActor?.ActorID = ActorID + "_Reward";
        SpiderNest.RewardActor?.InitializeIfNot();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        var reward = SpiderNest.RewardActor;
        // Subscribed before the reward begins, so that a finish during its begin is noticed too.
        reward?.onActorCancelOrFinish += OnRewardTaken;
        reward?.BeginIfNot();
        // Checked after the reward has begun, because one that was already taken must leave the
        // spawner off. A nest without a reward does run its spawner.
        if (reward is not { IsFinishedOrCancelled: true }) SpiderNest.EnemySpawner?.BeginIfNot();
        // Nothing asks a place on a map to save, so save with the inventory, which also contains the bombs used here.
        InventoryData.onBeforeSave += SaveIfChanged;
        foreach (var (index, web) in SpiderWebs.Index()) BeginWeb(index, web);
    }

    protected override void OnStop()
    {
        base.OnStop();
        InventoryData.onBeforeSave -= SaveIfChanged;
        foreach (var web in SpiderWebs.Where(web => web.IsAlive()))
        {
            if (web.IsRunning) _webHealth.GetDataSet(web)!.onCurrentChanged -= OnWebHealthChanged;
            Remove(web);
        }
        // Comes before the reward is stopped below, so that this stop cannot reach OnRewardTaken.
        SpiderNest.RewardActor?.onActorCancelOrFinish -= OnRewardTaken;
        SpiderNest.EnemySpawner?.StopIfNot();
        SpiderNest.RewardActor?.StopIfNot();
        SaveIfChanged();
    }

    void BeginWeb(int index, Actor web)
    {
        web.InitializeIfNot();
        var health = _webHealth.GetDataSet(web)!;
        // A web without a saved value is appended with its present health. This relies on the
        // calls coming in index order: with two saved values and three webs, index 2 equals the
        // count and is added.
        if (index == SpiderWebHealths.Count) SpiderWebHealths.Add(health.Current);
        // A web destroyed earlier stays away.
        if (SpiderWebHealths[index] <= 0)
        {
            Remove(web);
            return;
        }
        web.sceneObject.SetActive(true);
        health.Current = SpiderWebHealths[index];
        // Webs stop in no particular order, so the last subscription may still exist.
        health.onCurrentChanged -= OnWebHealthChanged;
        health.onCurrentChanged += OnWebHealthChanged;
        web.BeginIfNot();
    }

    static void Remove(Actor web)
    {
        web.StopIfNot();
        web.sceneObject.SetActive(false);
    }

    void OnWebHealthChanged(IActor? web, float oldValue, float newValue)
    {
        SpiderWebHealths[Array.IndexOf(SpiderWebs, web)] = newValue;
        _isAnyWebHealthChanged = true;
    }

    void OnRewardTaken(UsableActorEventArgs args) => SpiderNest.EnemySpawner?.StopIfNot();

    void SaveIfChanged()
    {
        if (!_isAnyWebHealthChanged) return;
        _isAnyWebHealthChanged = false;
        SaveContextData();
    }
}
