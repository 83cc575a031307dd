/*
 * Pays a configured reward to a unit that enters its trigger, once per id, and shows the travel
 * buttons while the unit is there. Actor_HiddenTilePlinkoControl sets the id, count and item
 * through Configure, and also answers the buttons. Whether the cell is spent is not kept here but
 * looked up by ID in the shared persistent record, so both payment and display follow that record.
 */
namespace Blastrix;

/// <summary>A cell at the bottom of the plinko board. It pays its reward once, and offers a way back to the rail.</summary>
public class HiddenTilePlinkoCell : Component, ITriggerListener
{
    const float IconScatter = 100;

    /// <summary>Resolved on the unit.</summary>
    [Authored] DSGetter<IInventory> _collectedInventory = new();
    [Authored] WorldText _priceText;
    [Authored] ParticleSystem _particle;
    [Authored] SceneObject _coinIcon;
    [Authored] SpriteRenderer _spriteRenderer;
    [Authored] InteractionFilter _filter = new();

    public SpriteRenderer SpriteRenderer => _spriteRenderer;
    public ItemKeyProvider RewardedItem { get; private set; } = null!;
    public string ID { get; private set; } = "";
    public int Count { get; private set; }
    public bool IsCollected => Record.CollectedTerrainSpawns.Contains(ID);

    static DS_UniqueTerrainSpawnedGlobalPersistent Record => GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobalPersistent>();

    /// <summary>
    /// The id has to be the same on each visit, or the record would not recognize a spent cell. It
    /// is set before ShowPrize, which looks it up.
    /// </summary>
    public void Configure(string id, int count, ItemKeyProvider rewardedItem)
    {
        (ID, Count, RewardedItem) = (id, count, rewardedItem);
        _priceText.Text = count.ToString();
        ShowPrize();
    }

    void ITriggerListener.WhenTriggerEntered(Collider other)
    {
        if (!_filter.ApplyFilter(other.sceneObject, out var unit) || unit is null) return;
        // Shown for a spent cell too, since the unit needs the buttons to ride again or leave.
        Actor_HiddenTilePlinkoTravelButton.Find()?.Show(unit.MovementTransform);
        if (!IsCollected) Pay(unit);
    }

    void Pay(IActor unit)
    {
        _collectedInventory.GetDataSet(unit)!.AddItem(RewardedItem, Count, saveImmediately: true);
        // From here on IsCollected is true, which stops a second payment and lets ShowPrize below
        // hide the coin and the price.
        Record.AddCollectedTerrainSpawn(ID);
        _particle.Play();
        // The range of the spawn count follows the reward by integer division: a count of 300
        // gives 25 to 37.
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            MovementArgs = new()
            {
                SpawnTransform = transform, OptionalReachedTransform = unit.MovementTransform,
                SplineType = CurveMotionSplineType.UShapedSpline
            },
            ItemFlowArgs = new()
            {
                GivenItems = [new(RewardedItem, Count)], SpawnCountRange = new(Count / 12, Count / 8),
                SpawnPositionRandomnessForAxises = new(IconScatter),
            },
        });
        ShowPrize();
    }

    void ITriggerListener.WhenTriggerExited(Collider other)
    {
        if (_filter.ApplyFilter(other.sceneObject, out var unit) && unit is not null)
            Actor_HiddenTilePlinkoTravelButton.Find()?.Hide(unit.MovementTransform);
    }

    void ShowPrize()
    {
        _coinIcon.SetActive(!IsCollected);
        _priceText.sceneObject.SetActive(!IsCollected);
    }
}
