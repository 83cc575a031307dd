namespace Blastrix;

/// <summary>
/// A rectangle, as large as the object's scale, in which all or some abilities cannot be used. Entering its trigger ends the active ones.
/// Do not change the blocked abilities while the zone is enabled.
/// </summary>
public class AbilityForbiddenZone : TriggerArea2D
{
    public bool AllAbilityBlocked = true;
    public List<ItemKeyProvider> SpecificAbilityBlocked = [];

    public Rect SelfRect { get; private set; }

    // Read the rectangle when enabled, because a pooled or streamed zone is moved after its creation.
    protected override void WhenEnabled()
    {
        SelfRect = transform.ScaledRect();
        GlobalDataSets.GetOrAddDataset<DS_AbilityForbiddenZones>().AddAbilityBlockedZone(this);
    }

    protected override void WhenDisabled() => GlobalDataSets.TryGetDataSet<DS_AbilityForbiddenZones>()?.RemoveAbilityBlockedZone(this);

    protected override void OnEnterPassed(Collider other, IActor? actor)
    {
        base.OnEnterPassed(other, actor);
        if (actor?.TryGetDataSet<IAbilityUserService>() is not { } user) return;
        if (AllAbilityBlocked) user.DeactivateAllAbilities();
        else SpecificAbilityBlocked.ForEach(user.DeactivateIfNotAbility);
    }
}

/// <summary>All enabled zones. Checks whether an ability may be used at a position.</summary>
public class DS_AbilityForbiddenZones : DataSet
{
    public List<AbilityForbiddenZone> AllAbilityBlockedZones { get; } = [];
    public Dictionary<ItemKeyProvider, List<AbilityForbiddenZone>> SpecificAbilityBlockedZones { get; } = [];

    public void AddAbilityBlockedZone(AbilityForbiddenZone zone)
    {
        if (zone.AllAbilityBlocked)
        {
            AllAbilityBlockedZones.Add(zone);
            return;
        }
        foreach (var key in zone.SpecificAbilityBlocked)
        {
            SpecificAbilityBlockedZones.TryAdd(key, []);
            SpecificAbilityBlockedZones[key].Add(zone);
        }
    }

    public void RemoveAbilityBlockedZone(AbilityForbiddenZone zone)
    {
        if (zone.AllAbilityBlocked)
        {
            AllAbilityBlockedZones.Remove(zone);
            return;
        }
        foreach (var key in zone.SpecificAbilityBlocked)
            if (SpecificAbilityBlockedZones.TryGetValue(key, out var zones) && zones.Remove(zone) && zones.Count == 0)
                SpecificAbilityBlockedZones.Remove(key);
    }

    public bool IsCapableOfUsingAnyAbility(Vector2 point) => !AnyContains(AllAbilityBlockedZones, point);

    public bool IsCapableOfUsingAbility(Vector2 point, ItemKeyProvider abilityKey) =>
        IsCapableOfUsingAnyAbility(point)
        && !(SpecificAbilityBlockedZones.TryGetValue(abilityKey, out var zones) && AnyContains(zones, point));

    static bool AnyContains(List<AbilityForbiddenZone> zones, Vector2 point)
    {
        foreach (var zone in zones)
            if (zone.SelfRect.Contains(point)) return true;
        return false;
    }
}

static class AreaRects
{
    /// <summary>Returns the world rectangle of a unit square that is scaled by the transform. Rotation is ignored.</summary>
    public static Rect ScaledRect(this Transform area)
    {
        var size = area.WorldScale.XY();
        var corner = area.Position.XY() - size / 2;
        return new(corner.X, corner.Y, size.X, size.Y);
    }
}
