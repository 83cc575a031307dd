/*
 * Tests the ColliderHandler, which treats the colliders of an object as one group, and the helpers
 * that find objects and triggers by tags. The handler tests build objects in code and observe them
 * through events, layers or trigger contacts. The tag tests load small hierarchies from JSON and
 * compare which objects, components or roots are found.
 */
namespace Norvane.Tests;

public class ColliderHandlerTests : GameTest
{
    readonly List<string> heard = [];

    [Fact]
    public void Colliders_of_an_object_are_switched_and_moved_as_one()
    {
        ExpectError("the layer Nobody");
        Layers.Name(7, "Ghosts");
        var body = new SceneObject("body");
        Collider3D[] own = [body.AddComponent<SphereCollider3D>(), body.AddComponent<BoxCollider3D>()];
        var handler = body.AddComponent<ColliderHandler>();
        handler.onEnableColliders += one => heard.Add("on " + one.Colliders.Count);
        handler.onDisableColliders += one => heard.Add("off " + one.Colliders.Count);
        // Enabling works before any collider has been inserted and still raises its event, with a
        // count of 0.
        handler.EnableColliders();
        handler.InsertCollidersOnObject();
        handler.DisableColliders();
        Assert.Equal(own, handler.Colliders);
        Assert.All(own, collider => Assert.False(collider.enabled));
        handler.EnableColliders();
        Assert.All(own, collider => Assert.True(collider.enabled));
        Assert.Equal(["on 0", "off 2", "on 2"], heard);

        handler.SetLayer("Ghosts");
        // No layer has this name, so the error announced above is logged and the object keeps
        // layer 7.
        handler.SetLayer("Nobody");
        Assert.Equal(7, body.Layer);
    }

    /// <summary>
    /// Touches is the number of colliders inside at the moment, since exits count back down.
    /// </summary>
    class Ear : Component, ITriggerListener3D
    {
        public int Touches;
        void ITriggerListener3D.WhenTriggerEntered(Collider3D other) => Touches++;
        void ITriggerListener3D.WhenTriggerExited(Collider3D other) => Touches--;
    }

    [Fact]
    public void Ignored_colliders_can_be_restored()
    {
        var gate = new SceneObject("gate");
        gate.AddComponent<SphereCollider3D>().IsTrigger = true;
        var ear = gate.AddComponent<Ear>();
        var handler = gate.AddComponent<ColliderHandler>();
        handler.InsertCollidersOnObject();
        var guest = new SceneObject("guest").AddComponent<SphereCollider3D>();
        guest.sceneObject.AddComponent<Body3D>();
        handler.AddIgnoredColliders([guest]);
        // Adding the same collider twice must not need two restores: a single
        // RestoreCurrentIgnores below brings the contact back.
        handler.AddIgnoredColliders([guest]);
        // Both spheres stay where they were created and overlap, so without the ignore these
        // frames would report a contact.
        game.Frames(5);
        Assert.Equal(0, ear.Touches);
        handler.RestoreCurrentIgnores();
        game.Frames(5);
        Assert.Equal(1, ear.Touches);
    }

    [Fact]
    public void Objects_are_found_by_their_tags()
    {
        Content.Load([ContentFile.FromText("Camp.json", """
            { "blueprint": { "children": [
                { "name": "actor", "components": ["StatelessActor", "MeshRenderer"] },
                { "name": "box", "components": [{ "type": "TagContainer", "tags": ["Red"] }, "MeshRenderer"] },
                { "name": "flag", "components": [{ "type": "TagContainer", "tags": ["Blue"] }, { "type": "TagDefiner", "tag": "Red" }, { "type": "TagDefiner", "tag": "Red" }] },
                { "name": "hidden", "active": false, "components": [{ "type": "TagDefiner", "tag": "Red" }] },
                { "name": "plain" }] } }
            """)], typeof(Actor).Assembly);
        var camp = Objects.Clone(Assets.Find<SceneObject>("Camp")!).transform;
        camp.Find("actor")!.GetComponent<StatelessActor>()!.AddTag("Red");
        var objects = new List<SceneObject>();
        HDetectionUtil.FillSceneObjectListByTags(camp, "Red", objects);
        // The three carry the tag in different ways: on the actor, in a container and by a
        // definer. "flag" has two definers but is listed once, and "hidden" is left out because it
        // is inactive.
        Assert.Equal(["actor", "box", "flag"], objects.Select(one => one.name));
        var pictures = new List<MeshRenderer>();
        HDetectionUtil.FillComponentListByTags(camp, "Red", pictures);
        // "flag" has no renderer. The actor has one and carries the tag, yet it is not listed: its
        // tag does not count in the search for components.
        Assert.Equal(["box"], pictures.Select(one => one.name));

        // With true, definers alone count, so the container of "box" is enough in the first call
        // and not in the second.
        Assert.Equal((true, false),
            (HDetectionUtil.CheckTagDefiners(objects[1], "Red", false), HDetectionUtil.CheckTagDefiners(objects[1], "Red", true)));
        // "flag" has definers, so Blue is not found even with false, although its container holds
        // it.
        Assert.Equal((true, false),
            (HDetectionUtil.CheckTagDefiners(objects[2], "Red", true), HDetectionUtil.CheckTagDefiners(objects[2], "Blue", false)));

        List<EngineObject?> mixed = [objects[0], null, pictures[0], camp];
        // The list is filtered in place: the scene object and the null go, and the two components
        // stay in their order.
        HValidateUtil.ValidateObjectListForType<Component>(mixed);
        Assert.Equal([pictures[0], camp], mixed);
    }

    /// <summary>
    /// Both tags must fit: the collider's own and the one in the container of its root actor.
    /// </summary>
    [Theory]
    [InlineData("Hand", "Giant", true)]
    [InlineData("Hand", "Dwarf", false)]
    [InlineData("Foot", "Giant", false)]
    public void A_trigger_counts_by_its_own_tag_and_that_of_its_root(string colliderTag, string rootTag, bool expected)
    {
        Content.Load([ContentFile.FromText("Giant.json", """
            { "blueprint": { "components": ["StatelessActor", { "type": "TagContainer", "tags": ["Giant"] }],
                "children": [{ "name": "hand", "tag": "Hand", "components": ["SphereCollider3D", "ColliderOwnerPointer"] }] } }
            """)], typeof(Actor).Assembly);
        var giant = Objects.Clone(Assets.Find<SceneObject>("Giant")!).transform;
        Assert.Equal(expected,
            HDetectionUtil.CheckIsAppropriateTrigger(giant.GetComponentInChildren<Collider3D>()!, colliderTag, rootTag, out var root));
        // The root is handed out once the collider's tag fits, even if the root's tag then fails,
        // as with "Dwarf". With the wrong collider tag it stays null.
        Assert.Equal(colliderTag == "Hand" ? giant : null, root);
    }
}
