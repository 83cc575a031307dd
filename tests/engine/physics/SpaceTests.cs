/*
 * Tests the 3D queries and the trigger and contact events of a moving body. Make places a collider
 * of the wanted type on a new object, and the default sizes give the expected numbers: radius 0.5
 * for spheres and capsules, edge 1 for boxes, height 2 for capsules. Witness writes down the
 * events in the order they arrive, and Near compares vectors with a small tolerance.
 */
namespace Engine.Tests;

public class SpaceTests
{
    static T Make<T>(Vector3 position) where T : Collider3D
    {
        var made = new SceneObject(typeof(T).Name);
        made.transform.Position = position;
        return made.AddComponent<T>();
    }

    [Fact]
    public void Spheres_boxes_and_capsules_are_found_where_they_are()
    {
        using var game = new HeadlessHost();
        var sphere = Make<SphereCollider3D>(default);
        var box = Make<BoxCollider3D>(new(3, 0, 0));
        // Turned by 45 degrees, the box shows an edge to the x axis and reaches 0.7071 instead of
        // 0.5 to each side. The scale makes it 4 high, from -2 to 2.
        box.transform.Rotation = Rotations.FromEuler(new(0, 45, 0));
        box.transform.LocalScale = new(1, 4, 1);
        var capsule = Make<CapsuleCollider3D>(new(6, 0, 0));
        var found = new Collider3D[3];

        // The second argument holds half extents, unlike the full size in the 2D queries: x runs
        // from 3 - 4 = -1 to 7 and so takes in all three.
        Assert.Equal(3, Physics3D.OverlapBox(new(3, 1.2f, 0), new(4, 1.1f, 1), Quaternion.Identity, 1, found));
        Assert.Equal([sphere, box, capsule], found);
        // The edge of the box is at 3 - 0.7071 = 2.2929, between the reach of the two spheres,
        // 2.29 and 2.3.
        Assert.Equal(0, Physics3D.OverlapSphere(new(2, 0, 0), 0.29f, 1, found));
        Assert.Equal(1, Physics3D.OverlapSphere(new(2, 0, 0), 0.3f, 1, found));
        Assert.Equal(2, Physics3D.OverlapCapsule(new(3, 1.9f, 0), new(6, 1.9f, 0), 0.95f, 1, found));
        // This slanted capsule overlaps the bounds of the box but not the box itself, so comparing
        // bounds alone would count 2.
        Assert.Equal(1, Physics3D.OverlapCapsule(new(4, 5, 0), new(6, 1.4f, 0), 0.5f, 1, found));

        var hits = new CastHit3D[3];
        Assert.Equal(3, Physics3D.Raycast(new(-5, 0, 0), new(2, 0, 0), float.PositiveInfinity, 1, hits));
        Assert.Equal([sphere, box, capsule], hits.Select(hit => hit.Collider));
        Assert.Equal(new Vector3(4.5f, 7.2929f, 10.5f), new(hits[0].Distance, hits[1].Distance, hits[2].Distance), new Near());
        Assert.Equal(-Vector3.UnitX, hits[0].Normal, new Near());
        Assert.False(Physics3D.Raycast(new(-5, 3, 0), Vector3.UnitX, 99, 1));
        Assert.Equal(new(6, 1, 0), capsule.ClosestPoint(new(6, 9, 0)), new Near());
        Assert.Equal(new(0.7071f, 2, 0.7071f), box.Bounds.Extents, new Near());
    }

    sealed class Near : IEqualityComparer<Vector3>
    {
        public bool Equals(Vector3 a, Vector3 b) => Vector3.Distance(a, b) < 0.002f;
        /// <summary>
        /// Vectors within the tolerance count as equal and so must share a hash code, which a
        /// constant guarantees.
        /// </summary>
        public int GetHashCode(Vector3 v) => 0;
    }

    sealed class Witness : Component, ITriggerListener3D, IContactListener3D
    {
        public readonly List<string> Heard = [];
        public void WhenTriggerEntered(Collider3D other) => Heard.Add("in");
        public void WhenTriggerExited(Collider3D other) => Heard.Add("out " + other.IsAlive());
        public void WhenContactBegan(Contact3D contact) => Heard.Add("touch");
        public void WhenContactEnded(Contact3D contact) => Heard.Add("part");
    }

    [Fact]
    public void A_body_in_space_meets_triggers_and_solids_unless_the_pair_is_ignored()
    {
        using var game = new HeadlessHost();
        var area = Make<BoxCollider3D>(default);
        area.IsTrigger = true;
        var witness = area.sceneObject.AddComponent<Witness>();
        // This sphere lies in the area from the start but has no body, so the witness must not
        // hear of it.
        Make<SphereCollider3D>(default);
        var body = Make<SphereCollider3D>(new(-2, 0, 0)).sceneObject.AddComponent<Body3D>();
        body.Velocity = new(50, 0, 0);
        game.Frames(8, 0.02f);
        Assert.Equal(["in", "out True"], witness.Heard);

        area.IsTrigger = false;
        body.Velocity = default;
        // The body rests inside the area, now solid, and the pair is ignored, restored and finally
        // ended by destroying the body. That gives touch, part, touch, part.
        body.Position = default;
        game.Frames(2, 0.02f);
        Physics3D.IgnorePair(area, body.GetComponent<Collider3D>()!);
        game.Frames(2, 0.02f);
        Physics3D.IgnorePair(area, body.GetComponent<Collider3D>()!, ignore: false);
        game.Frames(2, 0.02f);
        Objects.Destroy(body.sceneObject);
        // A frame of no duration is enough to deliver the end of the contact.
        game.Frames(1, 0);
        Assert.Equal(["touch", "part", "touch", "part"], witness.Heard[2..]);
    }
}
