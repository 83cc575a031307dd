/*
 * Times the look-up from a collider to its owner for 5,000 hit boxes, each a child of its own
 * actor's object with a ColliderOwnerPointer beside the collider. Building them is not timed.
 */
using Engine;
using Norvane;

namespace Benchmarks;

static class ContactRows
{
    [Row("find the actors behind 5,000 colliders", 200, Unit.Microseconds)]
    static double Owners()
    {
        using var game = new HeadlessHost();
        var colliders = new Collider[5000];
        for (var i = 0; i < colliders.Length; i++)
        {
            var actor = new SceneObject("Enemy").AddComponent<StatelessActor>();
            var hitBox = new SceneObject("Hit box", actor.transform);
            hitBox.AddComponent<ColliderOwnerPointer>();
            colliders[i] = hitBox.AddComponent<CircleCollider>();
        }
        return Measure.Time(() =>
        {
            var found = 0;
            foreach (var collider in colliders)
                if (collider.GetFinalPointedCollider2DOwner(out _, out _)) found++;
            // Storing the count gives the loop a visible result, so the look-ups can't be dropped
            // as unused.
            Measure.Keep = found;
        });
    }
}
