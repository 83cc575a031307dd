namespace Blastrix;

/// <summary>Keeps a marker at the uppermost pocket that is worth a visit, until the run has gathered what the rocket still needs.</summary>
public class FuelGuide : Component
{
    /// <summary>A pocket with no more drops than this waits until the others are empty too.</summary>
    const int Dregs = 8;

    static readonly Wait pollInterval = Wait.Seconds(1);

    [Authored] SceneObject _marker = null!;

    protected override void WhenEnabled() => StartRoutine(Lead());
    protected override void WhenDisabled() => _marker.SetActive(false);

    IEnumerator Lead()
    {
        yield return Wait.Frame;
        var pockets = GetComponentInParent<State_RunMapPlaces>()!.PreparePlaces<Actor_FluidGroup>();
        pockets.Sort((a, b) => b.transform.Position.Y.CompareTo(a.transform.Position.Y));
        Actor_FluidGroup? shown = null;
        while (true)
        {
            var next = RocketProgress.HasGatheredEnoughFuel ? null
                : pockets.Find(pocket => pocket.DropsLeft > Dregs) ?? pockets.Find(pocket => pocket.DropsLeft > 0);
            if (next != shown) Show(shown = next);
            yield return pollInterval;
        }
    }

    void Show(Actor_FluidGroup? pocket)
    {
        _marker.SetActive(false); // the minimap asks a marker for its place when it appears
        if (pocket is null) return;
        _marker.transform.Position = pocket.transform.Position;
        _marker.SetActive(true);
    }
}
