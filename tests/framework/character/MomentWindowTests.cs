namespace Norvane.Tests;

/// <summary>An animation of one second whose window is open between 0.4 and 0.6.</summary>
public class MomentWindowTests : Workshop
{
    const string swing = """
        "AnimationPlayer",
        { "type": "ConfiguredUpdateHandler", "updateConfiguration": ["Moments"], "initializeAtAwake": true },
        { "type": "TarvosWeaponManifest", "weaponTransformData": { "damageEndPoint": "Tip" } },
        { "type": "TarvosWeaponTrailEffectListManifest", "attributeList": [{}] },
        { "type": "TarvosAnimPlayListManifest", "attributeList": [{ "InstallType": "Key", "Key": "Swing", "DataSet": {
            "update": "Moments", "useAsset": false, "playData": { "transition": { "type": "ClipTransition", "clip": "Swing" } },
            "momentSetups": [{ "MomentID": "Strike", "Moment": 0.4 }, { "MomentID": "Hit", "Moment": 0.6 }],
            "momentWindowSetups": [{ "windowID": "Blow", "startMomentID": "Strike", "endMomentID": "Hit" }] } }] },
        """;
    const string tip = """, { "name": "Tip", "position": [0, 2] }""";

    CoreActor actor = null!;
    TarvosAnimPlayDataSet animation = null!;

    void Take(string states = """ "EmptyState" """)
    {
        actor = Boss(states, tip, swing,
            ContentFile.FromText("Clips.json",
                """{ "list": "AnimationClip", "assets": [{ "name": "Swing", "length": 1, "mode": "Loop" }] }"""),
            ContentFile.FromText("slots.json", """{ "list": "GenericKey", "assets": ["Moments", "Swing"] }"""),
            ContentFile.FromText("Sparks.json", """
                { "blueprint": { "components": ["GOPoolMember", { "type": "ParticleSystem", "playsWhenEnabled": false, "duration": 10, "rate": 60, "lifetime": 0.3 }] } }
                """));
        actor.ConfiguredUpdateHandler = actor.GetComponent<ConfiguredUpdateHandler>();
        animation = actor.GetDataSet<TarvosAnimPlayDataSet>("Swing");
    }

    void Play()
    {
        animation.PlayData.PlayOnAnimPlayer(actor.GetComponent<AnimationPlayer>()!);
        animation.BeginUpdate();
    }

    [Fact]
    public void An_interrupted_animation_closes_its_window()
    {
        Take();
        animation.GetWindow("Blow").onStartMoment += _ => trace.Add("start");
        animation.GetWindow("Blow").onEndMoment += _ => trace.Add("end");
        Play();
        game.Seconds(0.5f);
        Assert.Equal("start", Traced());
        animation.EndUpdate();
        Assert.Equal("end", Traced());

        Play();
        game.Seconds(0.5f);
        Play();     // again, in the middle of the blow
        game.Seconds(0.8f);
        animation.EndUpdate();
        Assert.Equal("start end start end", Traced());
    }

    [Fact]
    public void A_trail_follows_the_weapons_end_and_fades_after_the_window()
    {
        Take("""{ "type": "TarvosMomentParticleWeaponTrailEffectState", "momentHolder": { "key": "Swing" }, "windowIDs": ["Blow"], "blueprint": "Sparks" }""");
        actor.BeginIfNot();
        Play();
        game.Seconds(0.5f);
        var trail = Objects.FindAll<ParticleSystem>().Single(sparks => sparks.sceneObject.IsActive);
        actor.transform.Position = new(5, 0, 0);
        game.Frames(2);
        Assert.Equal((new Vector3(5, 2, 0), true), (trail.transform.Position, trail.IsEmitting));
        game.Seconds(0.2f);
        Assert.Equal((true, false), (trail.sceneObject.IsActive, trail.IsEmitting));
        game.Seconds(0.4f);
        Assert.False(trail.sceneObject.IsActive);

        // It goes back to its pool at once if the state exits.
        game.Seconds(0.5f);
        Assert.True(trail.sceneObject.IsActive);
        actor.StopIfNot();
        Assert.False(trail.sceneObject.IsActive);
    }

    [Fact]
    public void A_state_can_add_moments_to_an_animation()
    {
        Take("""
            { "type": "OBSOLETEAnimationMomentState", "animPlayDataKey": "Swing",
              "momentSetups": [{ "MomentID": "Middle", "Moment": 0.5 }, { "MomentID": "End", "Moment": 0.9 }],
              "momentWindowSetups": [{ "windowID": "Rest", "startMomentID": "Middle", "endMomentID": "End" }] }
            """);
        var moments = actor.GetComponentInChildren<OBSOLETEAnimationMomentState>()!;
        Play();
        actor.BeginIfNot();
        moments.GetMoment("Middle").onMomentPassed += _ => trace.Add("middle");
        moments.GetWindow("Rest").onEndMoment += _ => trace.Add("end");
        game.Seconds(1.7f);
        Assert.Equal("middle end middle", Traced());
        actor.StopIfNot();
        game.Seconds(2);
        Assert.Equal("end", Traced());
    }
}
