namespace Blastrix;

/// <summary>
/// Sends a bug into each quadrant around the bomb that contains ore. Each one visits the ore of its quadrant, nearest first.
/// </summary>
public class State_SmartBug : State_CreatureBomb
{
    const string CheckoutReason = "TargetedMovingWorms";

    static readonly QueryFilter _ore = new(BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Resource), WithTriggers: true);

    [Authored] GenericKey _cameraKey;
    /// <summary>Seconds between two bugs.</summary>
    [Authored] float _wormDelay;
    readonly Collider[] _resourceColliders = new Collider[50];
    bool _isReleasing;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(ReleaseBugs());
    }

    protected override void CreatureLifeEnded(IActor worm) => FinishIfAllDone();

    /// <summary>Sorts positions into the upper right, lower right, lower left and upper left quadrant, each by distance.</summary>
    public static List<Vector3>[] SortIntoQuadrants(Vector3 origin, IEnumerable<Vector3> places)
    {
        List<Vector3>[] quadrants = [[], [], [], []];
        foreach (var place in places.OrderBy(place => Vector3.DistanceSquared(place, origin)))
        {
            var isAbove = place.Y > origin.Y;
            quadrants[place.X > origin.X ? isAbove ? 0 : 1 : isAbove ? 3 : 2].Add(place);
        }
        return quadrants;
    }

    IEnumerator ReleaseBugs()
    {
        var origin = Actor.MovementTransform.Position;
        var quadrants = SortIntoQuadrants(origin, FindOre(origin));
        if (quadrants.Any(targets => targets.Count > 0)) Lease.ChangeCamera(_cameraKey);
        _isReleasing = true;
        for (var i = 0; i < quadrants.Length; i++)
        {
            if (quadrants[i].Count == 0) continue;
            ReleaseOutwards(90 * i, quadrants[i]);
            yield return Wait.Seconds(_wormDelay);
        }
        _isReleasing = false;
        FinishIfAllDone();
    }

    IEnumerable<Vector3> FindOre(Vector3 origin) =>
        _resourceColliders.Take(Physics.OverlapBox(origin.XY(), new(BombAttributes.Range), 0, _ore, _resourceColliders))
            .Select(collider => InteractionExtension.GetActorFrom(collider.TouchedObject())).OfType<IActor>().Distinct()
            .Select(resource => resource.transform.Position);

    // A bug with ore close by can be finished before the next one is released.
    void FinishIfAllDone()
    {
        if (!_isReleasing && Creatures.Count == 0) Finish(CheckoutReason);
    }
}
