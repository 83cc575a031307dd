/*
 * Wraps the curve motion spawner for finds, so that a caller passes only the pack, the start, the
 * number of icons and their scatter.
 */
namespace Blastrix;

/// <summary>Animates the icons of found items to their counters.</summary>
static class FindFlights
{
    const float Delay = 0.25f;

    /// <summary>
    /// The iconCount is a range of icons, not the amount given. About can supply it: About(20)
    /// returns 15 to 25.
    /// </summary>
    public static void Burst(ItemKeyProviderCountPack pack, Transform from, Vector2Int iconCount, float scatter, float delay = Delay)
    {
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            MovementArgs = new()
            {
                SpawnTransform = from, InitialDelay = delay, SplineType = CurveMotionSplineType.CurvedIfFlyingUpwardOtherwiseUShaped,
            },
            ItemFlowArgs = new() { GivenItems = [pack], SpawnCountRange = iconCount, SpawnPositionRandomnessForAxises = new(scatter) },
        });
    }

    /// <summary>Returns a range of 25 % around the count.</summary>
    public static Vector2Int About(int count) => new((0.75f * count).RoundToInt(), (1.25f * count).RoundToInt());
}
