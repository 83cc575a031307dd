/*
 * Checks how a collider or a pointer is resolved to the object that owns it: an actor further up,
 * an owner set by hand, a chain of pointers, a chain that closes into a circle, or an object
 * without an actor. Most scenes are built in code, while the last one is loaded from JSON because
 * its pointer takes the owner from authored fields. Several tests change components or targets and
 * repeat the same query, so the answers have to follow the current scene and not an earlier
 * result.
 */
namespace Norvane.Tests;

public class ColliderOwnerTests : GameTest
{
    static StatelessActor Actor(string name, Transform? parent = null) => new SceneObject(name, parent).AddComponent<StatelessActor>();

    /// <summary>
    /// No owner is set here, so a pointer below an actor has to find that actor by itself.
    /// </summary>
    static (Collider Collider, ColliderOwnerPointer Pointer) HitBox(Transform? parent = null)
    {
        var box = new SceneObject("Hit box", parent);
        return (box.AddComponent<CircleCollider>(), box.AddComponent<ColliderOwnerPointer>());
    }

    [Fact]
    public void A_hit_box_below_an_actor_belongs_to_it()
    {
        var enemy = Actor("Enemy");
        // The arm has no actor, so the search must go past it, from hit box to arm to enemy.
        var (collider, pointer) = HitBox(new SceneObject("Arm", enemy.transform).transform);
        Assert.True(collider.GetFinalPointedCollider2DOwner(out var owner, out var place));
        Assert.Same(enemy, owner);
        Assert.Same(enemy.transform, place);
        Assert.True(pointer.OwnerIsMainBehaviour);

        // Destroys the actor component but leaves its object. The query then returns false, yet
        // place is still filled, with the collider's own transform.
        Objects.DestroyNow(enemy);
        Assert.False(collider.GetFinalPointedCollider2DOwner(out owner, out place));
        Assert.Null(pointer.Owner);
        Assert.Same(collider.transform, place);
    }

    [Fact]
    public void Without_a_pointer_only_an_actor_on_the_same_object_counts()
    {
        var enemy = Actor("Enemy");
        // The parent has an actor, but without a pointer on the child it is not looked for there.
        var onChild = new SceneObject("Child", enemy.transform).AddComponent<CircleCollider>();
        Assert.False(onChild.GetFinalPointedCollider2DOwner(out _, out _));
        // The result changes with the components.
        var latecomer = onChild.sceneObject.AddComponent<StatelessActor>();
        Assert.True(onChild.GetFinalPointedCollider2DOwner(out var owner, out _));
        Assert.Same(latecomer, owner);
        Objects.DestroyNow(latecomer);
        Assert.False(onChild.GetFinalPointedCollider2DOwner(out _, out _));
    }

    [Fact]
    public void Tracking_pointers_are_followed_to_the_last_one()
    {
        TrackingPointer[] chain = [.. "abc".Select(letter => new SceneObject(letter.ToString()).AddComponent<TrackingPointer>())];
        // Writes the target field by its name and picks the target among the three by object name.
        void Point(int from, string to) =>
            FieldTable.Find(typeof(TrackingPointer), "transform")!.Set(chain[from], chain.First(pointer => pointer.name == to).transform);
        // Without a target the result is null and not the pointer itself.
        Assert.Null(chain[0].GetFinal());
        Point(0, "b");
        Point(1, "c");
        // A pointer to itself marks the end: a to b to c to c gives c.
        Point(2, "c");
        Assert.Equal("c", chain[0].GetFinal()!.name);
        // Now a, b and c form a circle with no last member. The test demands an end and some
        // result, but not which one.
        Point(2, "a");
        Assert.NotNull(chain[0].GetFinal());
    }

    [Fact]
    public void Chains_of_pointers_are_followed_and_circles_end()
    {
        var (collider, first) = HitBox();
        var (weapon, soldier) = (Actor("Weapon"), Actor("Soldier"));
        first.SetOwner(weapon);
        var second = weapon.sceneObject.AddComponent<ColliderOwnerPointer>();
        second.SetOwner(soldier);
        // Owner is the next step, the weapon. The final owner comes from the pointer on the
        // weapon, which leads on to the soldier.
        Assert.Same(weapon, first.Owner);
        Assert.Same(soldier, first.GetFinalOwner());
        Assert.Same(soldier, HPointerUtil.GetFinalColliderOwner(first));
        Assert.Same(soldier.sceneObject, first.GetFinalSceneObjectOwner());

        // Closes the circle between weapon and soldier, so a walk without a stop would hang here.
        soldier.sceneObject.AddComponent<ColliderOwnerPointer>().SetOwner(weapon);
        Assert.NotNull(first.GetFinalOwner());
        Assert.NotNull(HPointerUtil.GetFinalColliderOwner(first));
        Assert.True(collider.GetFinalPointedCollider2DOwner(out _, out _));
    }

    [Fact]
    public void An_object_without_an_actor_can_own_colliders()
    {
        Content.Load([ContentFile.FromText("Crate.json", """
            { "blueprint": { "children": [
                { "name": "Lid", "components": [{ "type": "ColliderOwnerPointer", "useSceneObject": true, "initialSceneObjectOwner": "Body", "tryToFindOwnerOnAwake": false }] },
                { "name": "Body", "components": [{ "type": "TransformPointer", "pointedTransform": "Core" }] },
                { "name": "Core" } ] } }
            """)], typeof(Actor).Assembly);
        // The authored name leads to Body, and the TransformPointer there leads on to Core. Owner
        // stays null because neither has an actor.
        var pointer = Objects.Clone(Assets.Find<SceneObject>("Crate")!).GetComponentInChildren<ColliderOwnerPointer>()!;
        Assert.Null(pointer.Owner);
        Assert.False(pointer.OwnerIsMainBehaviour);
        Assert.Equal("Body", pointer.OwnerSceneObject!.name);
        Assert.Equal("Core", pointer.GetFinalSceneObjectOwner()!.name);
    }
}
