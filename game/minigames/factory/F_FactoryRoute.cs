namespace Blastrix;

/// <summary>A stage of the factory: a machine, and the path on which its product moves.</summary>
public class F_FactoryRoute
{
    public Spline Spline;
    /// <summary>What the product looks like on this path.</summary>
    public SceneObject ViewBlueprint;
    /// <summary>The number of products of the previous stage that are made into one here.</summary>
    public int NeededMaterialAmount = 1;
    [Authored] int _accumulatedMaterialAmount;
    public WorldText? MaterialAmountDisplayText;
    /// <summary>The delay between the start of the machine and that of the product.</summary>
    public float BeforeDelay;
    public float RouteTime = 1;
    /// <summary>Has the trigger "Trigger".</summary>
    public Animator Animator;

    public event Action<F_FactoryRoute>? OnAccumulatedMaterialAmountChanged;

    public int AccumulatedMaterialAmount
    {
        get => _accumulatedMaterialAmount;
        set
        {
            if (_accumulatedMaterialAmount == value) return;
            _accumulatedMaterialAmount = value;
            OnAccumulatedMaterialAmountChanged?.Invoke(this);
        }
    }
}

public class F_FactoryManagerDataSet : DataSet
{
    /// <summary>In the order of production.</summary>
    [Authored] List<F_FactoryRoute> _factoryRoutes = [];
    /// <summary>The raw material in stock.</summary>
    [Authored] float _totalRawAmount = 100;
    /// <summary>The most raw material in a product. The factory itself does not limit it.</summary>
    [Authored] float _productMaxRawAmount = 30;

    /// <summary>Raised with the new amount.</summary>
    public event Action<int>? OnGoldAdded;

    public List<F_FactoryRoute> FactoryRoutes => _factoryRoutes;
    public float TotalRawAmount { get => _totalRawAmount; set => _totalRawAmount = value; }
    public float ProductMaxRawAmount => _productMaxRawAmount;
    public int GoldAmount { get; private set; }

    public void AddGold() => OnGoldAdded?.Invoke(++GoldAmount);
}

public class F_FactoryManagerManifest : TemplateSingleDataManifest<F_FactoryManagerDataSet>;

public class F_FactoryProductDataSet : DataSet
{
    [Authored] PathFollower _splineController;
    /// <summary>The raw material in it.</summary>
    public float RawAmount { get; set; }
    /// <summary>The stage that it is passing.</summary>
    public F_FactoryRoute Route { get; set; } = null!;

    public PathFollower SplineController => _splineController;
}

public class F_FactoryProductManifest : TemplateSingleDataManifest<F_FactoryProductDataSet>;
