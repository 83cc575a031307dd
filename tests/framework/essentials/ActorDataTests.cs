/*
 * Checks the data that actors carry: life flags, manifests, groups, aim, size and sides. Many
 * tests get an actor from Boss, passing JSON fragments for further components, children or
 * content, and then read the data sets which those manifests installed. Handlers write to trace,
 * and Traced is compared with the expected events in their order. Chained assignments such as x.P
 * = x.P = value call the setter twice without reading it, which shows whether a repeated value is
 * reported again.
 */
namespace Norvane.Tests;

public class ActorDataTests : Workshop
{
    [Fact]
    public void Life_flags_tell_of_changes_and_every_death()
    {
        var life = new LivingDataSet();
        life.onShouldDieTrigger += _ => trace.Add("should");
        life.onIsDeadChanged += (_, _, dead) => trace.Add("dead " + dead);
        life.onIsDied += () => trace.Add("died");
        life.onLivingDataChanged += _ => trace.Add("changed");
        life.IsDying = true;
        Assert.True(life.IsAlive);
        // Only the first of the two assignments is reported. The trigger alone already makes
        // IsAlive false, although IsDead is not set yet; IsDying before it did not. Taking the
        // trigger back raises nothing.
        life.ShouldDieTrigger = life.ShouldDieTrigger = true;
        Assert.False(life.IsAlive);
        life.ShouldDieTrigger = false;
        // The second assignment changes nothing, so "dead" and "changed" stay silent, but onIsDied
        // is raised again. That is why "died" appears twice in a row.
        life.IsDead = life.IsDead = true;
        life.IsDead = false;
        Assert.Equal("changed should changed dead True changed died died dead False changed", Traced());
    }

    [Fact]
    public void Manifests_give_an_ability_and_a_controller_their_data()
    {
        // The fragment ends with a comma because it is placed ahead of other components. The path
        // "/" leads to the boss's own scene object, as the check of both keys shows.
        var boss = Boss(components: """
            "MNF_SingleAnimationAbilityCore",
            { "type": "TarvosCoreCharacterControllerManifest",
              "mindObject": { "key": "Clicked", "value": "/" }, "characterObject": { "key": "Hire", "value": "/" } },
            """);
        Assert.NotNull(boss.GetDataSet<SlotOccupierDataSet>());
        Assert.NotNull(boss.GetDataSet<ClipAnimationDataSet>());
        Assert.Equal(0, boss.GetVariable<float>().Value);
        Assert.Equal([boss.sceneObject, boss.sceneObject],
            new[] { "Clicked", "Hire" }.Select(key => boss.GetDataSet<IVar<SceneObject>>(key).Value));

        var movement = new TarvosDefaultLocomotionBodyRuleDataSet();
        boss.SetDataSet(movement);
        movement.onAirborneLocomotionBlueprintChanged += (actor, old, now) => trace.Add($"{old?.name}>{now?.name}");
        movement.onAnyBlueprintChanged += actor => trace.Add(actor.name);
        // Tells ">Flash" once, with nothing before the sign because there was no old blueprint.
        // The general event follows, and it is the only one heard for the grounded blueprint,
        // hence the boss's name twice.
        movement.AirborneLocomotionBlueprint = movement.AirborneLocomotionBlueprint = Blueprint("Flash");
        movement.GroundedLocomotionBlueprint = Blueprint("Long");
        Assert.Equal(">Flash Boss(Clone) Boss(Clone)", Traced());
    }

    [Fact]
    public void The_standard_groups_are_available_by_role()
    {
        Boss(others: ContentFile.FromText("Groups.json", """
            { "blueprint": { "components": [{ "type": "StandardMainGroups", "playerGroup": "Hire", "enemyGroup": "Dismiss" }] } }
            """));
        Objects.Clone(Blueprint("Groups"));
        var groups = SingletonInstance<IStandardMainGroup>.Instance!;
        // A group that nobody has joined reads as null, not as empty. Once an actor enters "Hire"
        // it can be reached as Player, while "Dismiss" is still without members and stays null.
        Assert.Null(groups.PlayerGroup);
        var player = new SceneObject("player").AddComponent<StatelessActor>();
        ActorUtility.AddToGroup("Hire", player);
        Assert.Same(player, groups.Player);
        Assert.Null(groups.EnemyGroup);
    }

    [Fact]
    public void A_weapon_aims_where_its_bearer_looks()
    {
        var boss = Boss();
        var eyes = new SceneObject("Eyes").transform;
        boss.GetPositioning().FinalLookTransform.name = "Boss";
        var gun = boss.StartTransientUsedActor(Blueprint("Long"))!;
        Assert.Same(boss.transform, gun.GetFinalLookTransform());
        Assert.Same(gun.transform, gun.GetLookTransform());
        // Passed on to the bearer: setting it on the gun changes where the boss looks.
        gun.SetFinalLookTransform(eyes);
        Assert.Same(eyes, boss.GetLookTransform());
        // Without a bearer the gun falls back to its own transform, and the eyes set before no
        // longer count.
        gun.UserActor = null;
        Assert.Same(gun.transform, gun.GetFinalLookTransform());
    }

    [Fact]
    public void A_size_follows_its_collider()
    {
        var owner = new SceneObject("Owner");
        var size = new SizeDataSet();
        size.onSizeChanged += (_, _) => trace.Add("changed");
        size.Size = size.Size = new(1, 2, 3);
        Assert.Equal("changed", Traced());

        var box = owner.AddComponent<BoxCollider3D>();
        size.SizeCollider = box;
        size.Size = new(4, 5, 6);
        // For a box the radius sets X and Z and leaves the height alone: (4, 5, 6) becomes (3, 5,
        // 3), in the data set and in the collider.
        size.Radius = 3;
        Assert.Equal((new Vector3(3, 5, 3), new Vector3(3, 5, 3)), (size.Size, box.Size));
        size.SizeCollider = owner.AddComponent<SphereCollider3D>();
        // A sphere has one measure, so a height of 2 sets all three sides and the radius to 2. The
        // capsule below keeps radius and height apart.
        size.Height = 2;
        Assert.Equal((new Vector3(2), 2f), (size.Size, size.Radius));
        var capsule = owner.AddComponent<CapsuleCollider3D>();
        size.SizeCollider = capsule;
        size.Size = new(1, 4, 1);
        Assert.Equal((1f, 4f, 1f, 4f), (size.Radius, size.Height, capsule.Radius, capsule.Height));
    }

    /// <summary>
    /// The JSON in the next test refers to this class and to Flags by name, so renaming either one
    /// breaks that test.
    /// </summary>
    class MNF_Registry : TemplateSingleDataManifest<TransformRegistryDataSet>;

    class Flags : TemplateDataListManifest<BoolVar>;

    [Fact]
    public void Manifests_install_their_own_data_sets_and_those_of_redirected_manifests()
    {
        // The flags sit on the child Muzzle, and RedirectedManifest makes the boss receive that
        // child's data as well. The first entry goes to the global data, the second to the boss
        // under "Clicked". The children fragment starts with a comma because it follows other
        // children.
        var boss = Boss(children: """
            , { "name": "Muzzle", "components": [{ "type": "Flags", "attributeList": [{ "installGlobal": true }, { "Key": "Clicked", "value": true }] }, "MNF_FactionMember"] }
            """, components: """ "MNF_Registry", { "type": "RedirectedManifest", "manifestGO": "Muzzle" }, """);
        var muzzle = DataAsset.Make<TransformKey>("key");
        // The key is made here and is not the one that the registry knows, so the match has to
        // come from its ID.
        muzzle.ID = "Muzzle";
        var registry = boss.GetDataSet<TransformRegistryDataSet>();
        Assert.Same(boss.transform.Find("Muzzle"), registry.Get(muzzle));
        Assert.True(boss.GetDataSet<IVar<bool>>("Clicked").Value && boss.TryGetDataSet<DS_FactionMember>(out _));
        Assert.True(GlobalDataSets.TryGetDataSet<BoolVar>(out _));
        // Global data lives only as long as the actor whose manifest installed it. DestroyNow is
        // used so that the next line can already check this.
        Objects.DestroyNow(boss.sceneObject);
        Assert.False(GlobalDataSets.TryGetDataSet<BoolVar>(out _));
    }

    [Fact]
    public void A_side_is_a_tag_and_knows_its_enemies()
    {
        var boss = Boss(components: """
            { "type": "MNF_FactionMember", "currentFaction": "Starting" },
            { "type": "MNF_FactionEnemyDefinition", "enemySetups": [{ "Faction": "Ended", "EnemyFactions": { "keys": ["Starting"] } }] },
            """);
        var side = boss.GetDataSet<DS_FactionMember>();
        var enemies = boss.GetDataSet<DS_FactionEnemyDefinition>();
        side.onCurrentFactionChanged += (_, old, now) => trace.Add($"{old?.ID}>{now?.ID}");
        Assert.True(boss.ContainsTag("Starting"));
        // A side without listed enemies gives an empty set, not null. Only "Ended" has an entry,
        // so the set fills once the boss changes over.
        Assert.Equal(0, enemies.GetEnemyFactionSet(side).Count);
        // The tag moves along with the side, and the repeated assignment raises no second event.
        // Setting null later removes the tag without putting another in its place.
        side.CurrentFaction = side.CurrentFaction = Assets.Find<EventKey>("Ended");
        Assert.True(!boss.ContainsTag("Starting") && boss.ContainsTag("Ended"));
        Assert.True(enemies.GetEnemyFactionSet(side).Contains("Starting"));
        side.CurrentFaction = null;
        Assert.False(boss.ContainsTag("Ended"));
        Assert.Equal("Starting>Ended Ended>", Traced());
    }
}
