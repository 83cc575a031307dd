namespace Blastrix;

/// <summary>Piles up the gold bars. A full stack is taken away, and a new one begins.</summary>
public class F_FactoryManagerGoldSpawnerState : MonoStateComponent
{
    const int BarsInRow = 5, BarsInLayer = 15;
    const float DepartureSeconds = 2;

    [Authored, Resolved] DSGetter<F_FactoryManagerDataSet> _factoryManagerDataSet = new();
    [Authored] Transform _goldBlueprint;
    /// <summary>The place of the first bar, and the distances between bars, all relative to the factory.</summary>
    [Authored]
    Vector3 _firstSpawnPoint = new(1.3f, 0, 0), _rowStep = new(0.25f, 0, 0), _barStep = new(0, 0, -0.115f), _layerStep = new(0, 0.07f, 0);
    /// <summary>Where a full stack is moved.</summary>
    [Authored] Vector3 _departure = new(3, 0, 0);
    [Authored] int _holderMaxGoldAmount = 60;

    readonly List<Transform> _spawnedGoldTransforms = [];
    Transform? _goldHolder;
    F_ObjectPooling<Transform>? _goldPool;

    protected override void OnEnter()
    {
        base.OnEnter();
        var factory = _factoryManagerDataSet.Required;
        factory.OnGoldAdded += SpawnGolds;
        UntilExit(() => factory.OnGoldAdded -= SpawnGolds);
        SpawnGolds(factory.GoldAmount);
    }

    void SpawnGolds(int goldAmount)
    {
        if (goldAmount == 0) return;
        _goldPool ??= new(_goldBlueprint, _holderMaxGoldAmount);
        _goldHolder ??= new SceneObject("Gold", transform).transform;
        for (var i = _spawnedGoldTransforms.Count; i <= goldAmount % _holderMaxGoldAmount; i++)
        {
            var bar = _goldPool.GetObject();
            bar.SetParent(_goldHolder, keepWorldPose: false);
            bar.LocalPosition = _firstSpawnPoint + i % BarsInLayer / BarsInRow * _rowStep + i % BarsInRow * _barStep
                + i / BarsInLayer * _layerStep;
            _spawnedGoldTransforms.Add(bar);
        }
        if (_spawnedGoldTransforms.Count >= _holderMaxGoldAmount) TakeAway();
    }

    void TakeAway()
    {
        var (holder, bars) = (_goldHolder!, _spawnedGoldTransforms.ToArray());
        _spawnedGoldTransforms.Clear();
        _goldHolder = null;
        holder.MoveLocalTo(_departure, DepartureSeconds).Eased(Ease.InOutQuad).Then(() =>
        {
            foreach (var bar in bars)
            {
                bar.SetParent(transform);
                _goldPool!.ReleaseObject(bar);
            }
            holder.sceneObject.Destroy();
        });
    }
}

/// <summary>A pool for one kind of object, which grows if necessary.</summary>
public class F_ObjectPooling<T> where T : Component
{
    public F_ObjectPooling(T blueprint, int initialSize)
    {
        Blueprint = blueprint;
        for (var i = 0; i < initialSize; i++) Add().sceneObject.SetActive(false);
    }

    public List<T> Pool { get; } = [];
    public T Blueprint { get; }

    public virtual T GetObject()
    {
        var free = Pool.Find(member => !member.sceneObject.IsActive) ?? Add();
        free.sceneObject.SetActive(true);
        return free;
    }

    public void ReleaseObject(T obj) => obj.sceneObject.SetActive(false);

    T Add()
    {
        var member = Objects.Clone(Blueprint);
        Pool.Add(member);
        return member;
    }
}
