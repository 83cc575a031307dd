namespace Blastrix;

/// <summary>Throws collectable items from an object, in a cone around its up axis.</summary>
public class ItemBlast_Fountain : Component
{
    [Authored] ItemBlastSetup[] _setups = [];
    [Authored] float _positionRandomness = 0.5f;
    /// <summary>Degrees to both sides.</summary>
    [Authored] float _angleRange = 30;
    /// <summary>Whether all setups throw at the same time. Otherwise, one after another.</summary>
    [Authored] bool _isSimultaneous;
    CancellationTokenSource? _lifetime;

    public ItemBlastSetup[] Setups { get => _setups; set => _setups = value; }
    public bool IsBlasting { get; private set; }

    protected override void WhenDisabled() => IsBlasting = false;
    protected override void WhenDestroyed() => _lifetime?.Cancel();

    /// <summary>Completes when everything has been thrown, or immediately if it is already throwing.</summary>
    public async Task StartBlast()
    {
        if (IsBlasting) return;
        IsBlasting = true;
        var setups = _setups.Where(setup => setup.SpawnCount > 0);
        if (_isSimultaneous) await Task.WhenAll(setups.Select(BlastItems));
        else
            foreach (var setup in setups) await BlastItems(setup);
        IsBlasting = false;
    }

    /// <summary>If the count cannot be divided evenly, the remainder is lost.</summary>
    public async Task BlastItems(ItemBlastSetup setup)
    {
        var count = setup.GivenItem.Count / setup.SpawnCount;
        for (var i = 0; i < setup.SpawnCount && (i == 0 || IsActiveAndEnabled); i++)
        {
            Throw(setup, count);
            await Wait.Seconds(setup.SpawnInterval.GetRandomFloat()).For((_lifetime ??= new()).Token);
        }
    }

    protected virtual void OnThrown(IActor item) { }

    void Throw(ItemBlastSetup setup, int count)
    {
        var offset = new Vector3(Chance.Range(-1f, 1f), Chance.Range(-1f, 1f), 0) * _positionRandomness;
        var item = Objects.Clone(setup.ItemBlueprint, transform.Position + offset, Quaternion.Identity);
        var direction = transform.Up.XY().Rotate(Chance.Range(-_angleRange, _angleRange));
        item.GetComponentInChildren<Body>()!.Velocity = direction * setup.SpeedRange.GetRandomFloat();
        var actor = item.GetComponent<IActor>()!;
        actor.InitializeIfNot();
        actor.GetDataSet<DS_GivenItem>().CountPack = new(setup.GivenItem.ItemKey, count);
        actor.BeginIfNot();
        OnThrown(actor);
    }
}

/// <summary>An item that a fountain throws.</summary>
public class ItemBlastSetup
{
    public Vector2 SpeedRange = new(1, 10);
    /// <summary>The minimum and maximum seconds between two throws.</summary>
    public Vector2 SpawnInterval = new(0, 1);
    /// <summary>An actor with a body and a <see cref="DS_GivenItem"/>.</summary>
    public SceneObject ItemBlueprint;
    /// <summary>The total of all throws.</summary>
    public ItemKeyProviderCountPack GivenItem = new();
    public int SpawnCount = 1;
}
