namespace Blastrix;

/// <summary>
/// Keeps a marker at the next fuel pocket on the way down that is worth a visit, until the run has collected enough for the rocket. A
/// pocket that the unit has passed is marked again when those below are empty.
/// </summary>
public class FuelGuide : Component
{
    /// <summary>A pocket with at most this many drops is skipped until the others are empty too.</summary>
    const int Dregs = 8;
    /// <summary>A pocket this far above the unit counts as passed. The arrow reaches a little further.</summary>
    const float Passed = 8;

    /// <summary>The marker follows drops that have run this far, once they have come to rest.</summary>
    const float RunAway = 1.5f, Rest = 0.3f;

    static readonly Wait _pollInterval = Wait.Seconds(1);

    [Authored] SceneObject _marker;

    protected override void WhenEnabled() => StartRoutine(Lead());
    protected override void WhenDisabled() => _marker.SetActive(false);

    IEnumerator Lead()
    {
        yield return Wait.Frame;
        var pockets = GetComponentInParent<State_RunMapPlaces>()!.PreparePlaces<Actor_FluidGroup>();
        pockets.Sort((a, b) => b.transform.Position.Y.CompareTo(a.transform.Position.Y));
        Actor_FluidGroup? shown = null;
        var lastPlace = Vector3.Zero;
        while (true)
        {
            var next = RocketProgress.HasGatheredEnoughFuel ? null
                : pockets.Find(pocket => pocket.DropsLeft > Dregs && !HasPassed(pocket))
                    ?? pockets.FindLast(pocket => pocket.DropsLeft > Dregs) ?? pockets.Find(pocket => pocket.DropsLeft > 0);
            var place = next?.DropsPlace ?? default;
            var hasRunAway = Vector3.Distance(place, _marker.transform.Position) > RunAway && Vector3.Distance(place, lastPlace) < Rest;
            if (next != shown || next is not null && hasRunAway) Show(shown = next, place);
            lastPlace = place;
            yield return _pollInterval;
        }
    }

    static bool HasPassed(Actor_FluidGroup pocket) =>
        BRIXPlayerHelper_Blastrix.BlastrixActor.OrNull() is { } unit && unit.MovementTransform.Position.Y < pocket.DropsPlace.Y - Passed;

    void Show(Actor_FluidGroup? pocket, Vector3 place)
    {
        _marker.SetActive(false); // the minimap reads a marker's position when it appears
        if (pocket is null) return;
        _marker.transform.Position = place;
        _marker.SetActive(true);
    }
}
