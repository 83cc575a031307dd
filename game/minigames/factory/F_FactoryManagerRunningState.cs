namespace Blastrix;

/// <summary>Feeds raw material into the factory while there is any, and shows how much each stage has got.</summary>
public class F_FactoryManagerRunningState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<F_FactoryManagerDataSet> _factoryManagerDataSet = new();
    [Authored] SceneObject _productBlueprint;
    [Authored] float _cooldown = 2;
    readonly HashSet<Actor> _products = [];
    float _timer;

    F_FactoryManagerDataSet Factory => _factoryManagerDataSet.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _timer = 0;
        RegisterUpdate(UpdateMode.Update, OnUpdate);
        foreach (var route in Factory.FactoryRoutes)
        {
            ShowMaterial(route);
            route.OnAccumulatedMaterialAmountChanged += ShowMaterial;
        }
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var route in Factory.FactoryRoutes) route.OnAccumulatedMaterialAmountChanged -= ShowMaterial;
        foreach (var product in _products.Where(product => product.IsAlive() && product.UserActor == Actor)) product.StopIfNot();
        _products.Clear();
    }

    static void ShowMaterial(F_FactoryRoute route) =>
        route.MaterialAmountDisplayText?.Text = $"{route.AccumulatedMaterialAmount} / {route.NeededMaterialAmount}";

    void OnUpdate()
    {
        if (_timer > 0)
        {
            _timer -= Clock.Delta;
            return;
        }
        if (Factory.TotalRawAmount < Factory.FactoryRoutes[0].NeededMaterialAmount) return;
        SpawnProduct(Factory.FactoryRoutes[0]);
        _timer = _cooldown;
    }

    void SpawnProduct(F_FactoryRoute firstRoute)
    {
        var product = GOPool!.Retrieve(_productBlueprint)!.GetComponent<Actor>()!;
        product.MovementTransform.Position = Actor.MovementTransform.Position;
        product.UserActor = Actor;
        product.InitializeIfNot();
        var content = product.GetDataSet<F_FactoryProductDataSet>();
        (content.Route, content.RawAmount) = (firstRoute, firstRoute.NeededMaterialAmount);
        product.sceneObject.SetActive(true);
        product.BeginIfNot();
        _products.Add(product);
        Factory.TotalRawAmount -= content.RawAmount;
    }
}

/// <summary>
/// Moves a product through the factory. At the end of each stage it becomes material for the next one, and only continues if it is the last
/// piece that is needed there.
/// </summary>
public class F_FactoryProductRunningState : MonoStateComponent
{
    static readonly int _trigger = Animator.IdOf("Trigger");

    [Authored, Resolved] DSGetter<F_FactoryManagerDataSet> _factoryManagerDataSet = new();
    [Authored, Resolved] DSGetter<F_FactoryProductDataSet> _productDataSet = new();
    SceneObject? _spawnedViewBlueprint;

    F_FactoryManagerDataSet Factory => _factoryManagerDataSet.Required;
    F_FactoryProductDataSet Product => _productDataSet.Required;
    PathFollower Follower => Product.SplineController;

    protected override void OnEnter()
    {
        base.OnEnter();
        Follower.Arrived += OnArrived;
        StartRoutine(Ride());
    }

    protected override void OnExit()
    {
        base.OnExit();
        Follower.Arrived -= OnArrived;
        StopAllRoutines();
        EndRide();
    }

    IEnumerator Ride()
    {
        var route = Product.Route;
        Follower.enabled = false;
        Follower.Path = route.Spline;
        route.Animator.SetTrigger(_trigger);
        yield return Wait.Seconds(route.BeforeDelay);

        Follower.Speed = route.Spline.Length / route.RouteTime;
        Follower.Share = 0;
        Follower.enabled = true;
        Follower.Play();
        _spawnedViewBlueprint = Objects.Clone(route.ViewBlueprint, Actor.MovementTransform);
    }

    void EndRide()
    {
        Follower.Stop();
        Follower.enabled = false;
        Objects.Destroy(_spawnedViewBlueprint);
        _spawnedViewBlueprint = null;
    }

    void OnArrived()
    {
        EndRide();
        var next = Factory.FactoryRoutes.IndexOf(Product.Route) + 1;
        if (next == Factory.FactoryRoutes.Count)
        {
            Actor.StopIfNot();
            Factory.AddGold();
            return;
        }

        var route = Factory.FactoryRoutes[next];
        if (++route.AccumulatedMaterialAmount < route.NeededMaterialAmount)
        {
            Actor.StopIfNot();
            return;
        }
        route.AccumulatedMaterialAmount = 0;
        Product.Route = route;
        StartRoutine(Ride());
    }
}
