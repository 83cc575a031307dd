namespace Norvane.Tests;

/// <summary>A hammer that hits during the second half of each second.</summary>
public class WeaponHitTests : AnimationStage
{
    const string hammer = data + """
        , "BoxCollider3D", { "type": "TarvosWeaponManifest", "weaponTransformData": { "sizeCollider": ".", "damageBoxSize": [0.5, 0.5, 0.5], "damageEndPoint": "." } },
        { "type": "TarvosWeaponTrailEffectListManifest", "attributeList": [{}] }
        """;
    const string blow =
        """{ "type": "TarvosMomentWindowWeaponHitDetectionState", "windowIDs": ["Smoke"], "layerMask": "Everything", "weaponHitEvent": "Hit", "acceptedGOTags": ["Soft"] }""";

    StatelessActor smith = null!;

    void Take(string states)
    {
        Start("""{ "type": "State_PlayAnimation" }, """ + states, "Loop", hammer);
        smith = Place("smith", default);
        smith.SetDataSet(new DS_Positioning());
        actor.UserActor = smith;
        EventRegistry<InteractionArgs>.Register(actor, "Hit", (_, hit) =>
        {
            Assert.Equal((actor, smith, actor), (hit.Applier, hit.Source, hit.Tool));
            told.Add(hit.Target!.name);
        });
    }

    static StatelessActor Place(string name, Vector3 place, IActor? owner = null, string tag = "")
    {
        var body = new SceneObject(name) { Tag = tag };
        body.transform.Position = place;
        body.AddComponent<BoxCollider3D>();
        var target = body.AddComponent<StatelessActor>();
        target.UserActor = owner;
        var data = new TarvosWeaponTargetableObjectData();
        // A hand leads to the one that it belongs to.
        if (owner is not null) FieldTable.Find(typeof(TarvosWeaponTargetableObjectData), "mainTargetAddress")!.Set(data, UserAddress());
        target.SetDataSet(data);
        return target;
    }

    static ContextAddress UserAddress()
    {
        object address = new ContextAddress();
        FieldTable.Find(typeof(ContextAddress), "address")!.Set(address, DataSetAddressType.ContextUser);
        return (ContextAddress)address;
    }

    [Fact]
    public void A_window_hits_each_target_on_the_weapons_way_once()
    {
        Take(blow);
        Place("near", new(0, 0, 0.5f));
        Place("far", new(10, 0, 0));
        Place("hand", new(10, 0, 0), Place("golem", new(50, 0, 0)));
        Place("own hand", new(10, 0, 0), smith);
        Place("cushion", new(10, 0, 0), tag: "Soft");
        new SceneObject("stone").AddComponent<BoxCollider3D>();
        actor.BeginIfNot();
        game.Seconds(0.45f);
        Assert.Equal("", Told());
        game.Seconds(0.2f);
        Assert.Equal("near", Told());
        actor.transform.Position = new(10, 0, 0);
        game.Seconds(0.2f);
        Assert.Equal("far golem", Told());

        // The next window can hit the same targets again, but not at the weapon's old position.
        game.Seconds(1);
        Assert.Equal("far golem", Told());
    }

    [Fact]
    public void An_interrupted_blow_hits_nothing_more()
    {
        Take(blow);
        actor.BeginIfNot();
        game.Seconds(0.6f);
        actor.StopIfNot();
        Place("late", default);
        game.Seconds(1);
        actor.BeginIfNot();
        game.Seconds(0.4f);
        Assert.Equal("", Told());

        // Also when the blow itself ends the swing.
        EventRegistry<InteractionArgs>.Register(actor, "Hit", (_, _) => actor.StopIfNot());
        Place("second", default);
        game.Seconds(1);
        Assert.Equal("late", Told());
    }

    [Fact]
    public void Tags_last_for_a_window_or_from_a_moment_until_the_exit()
    {
        Take("""
            { "type": "State_WhileWindowMaintainTags", "windowID": "Smoke", "contextAddress": { "address": "ContextUser" }, "tags": ["First"] },
            { "type": "TarvosAddTagsOnMoment", "addMomentID": "Bang", "mainAddress": { "address": "ContextUser" }, "addedTags": ["Second"], "removeAddedTagsOnExit": true }
            """);
        actor.BeginIfNot();
        Assert.Equal("", After(0.4f));
        Assert.Equal("First Second", After(0.2f));
        Assert.Equal("Second", After(0.5f));
        Assert.Equal("First Second", After(0.5f));
        actor.StopIfNot();
        Assert.Equal("", After(0));

        string After(float seconds)
        {
            game.Seconds(seconds);
            return string.Join(' ', smith.Tags.Order());
        }
    }

    [Fact]
    public void Slow_motion_ends_with_its_window_or_its_state()
    {
        Take("""{ "type": "TarvosMomentWindowAnimPlayerSlowMoState", "windowIDs": ["Smoke"], "value": 0.5 }""");
        var character = new TarvosAnimatedCharacterDataSet { AnimPlayer = actor.GetComponent<AnimationPlayer>() };
        actor.SetDataSet(character);
        var layer = character.AnimPlayer!.Layer(0);
        actor.BeginIfNot();
        game.Seconds(0.6f);
        Assert.Equal(0.5f, layer.Speed);
        game.Seconds(0.5f);
        Assert.Equal(0.5f, layer.Speed);    // half a second takes a whole one
        game.Seconds(0.6f);
        Assert.Equal(1, layer.Speed);
        game.Seconds(0.5f);
        actor.StopIfNot();
        Assert.Equal(1, layer.Speed);
    }
}
