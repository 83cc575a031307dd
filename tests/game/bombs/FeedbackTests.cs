/*
 * Checks what the player feels of an explosion: vibration, camera shake and the signal that a bomb
 * is too weak. The constructor puts a recording vibrator in place of the device and builds a
 * camera with its rig, the game's explosion control and a unit tagged as the player. Tests raise
 * ExplosionRequest events, let time pass and then read the vibrator's notes or the distance of the
 * camera from the origin.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The vibration and camera shake of explosions, with a vibration device that records its commands.</summary>
public class FeedbackTests : GameTest
{
    readonly Notes vibrator = new();
    readonly StatelessActor unit;
    readonly Transform camera;

    sealed class Notes : IVibrator
    {
        public readonly List<string> Told = [];
        public bool HasAmplitudeControl => true;
        /// <summary>
        /// Notes the total length, so a pattern of several pulses makes one entry such as "160 ms".
        /// </summary>
        public void Play(ReadOnlySpan<long> milliseconds, ReadOnlySpan<int> strengths) => Told.Add($"{milliseconds.ToArray().Sum()} ms");
        public void Play(ReadOnlySpan<long> milliseconds) => Told.Add("Pattern");
        public void Play(VibrationEffect effect) => Told.Add(effect.ToString());
        public void Cancel() { }
    }

    public FeedbackTests()
    {
        GameContent.Load();
        Vibration.Device = vibrator;
        GlobalDataSets.SetDataSet(new DS_PlayerLogic());
        GlobalDataSets.SetDataSet<IGOPool>(new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>());
        var view = new SceneObject("Camera") { Tag = "MainCamera" };
        view.AddComponent<Camera>();
        view.AddComponent<CameraRig>();
        new SceneObject("View").AddComponent<RigCamera>();
        camera = view.transform;
        Objects.Clone(Assets.Find<SceneObject>("ExplosionControl")!);
        unit = new SceneObject("Unit").AddComponent<StatelessActor>();
        unit.AddTag("Player");
        game.Seconds(0.2f);
    }

    /// <summary>Returns the largest camera offset within the next half second.</summary>
    float Shake(ExplosionSignalArgs blast)
    {
        EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest", blast);
        var farthest = 0f;
        // The offset is the distance from the origin, so the camera has to be at rest when this
        // starts. What is left of an earlier shake would count too.
        for (var i = 0; i < 40; i++)
        {
            game.Frames();
            farthest = Math.Max(farthest, camera.Position.Length());
        }
        return farthest;
    }

    ExplosionSignalArgs Blast(float radius = 1.2f, float shake = 1) =>
        new(default, radius, 0, Color.White, 0, null, shake, requestingActor: unit);

    [Fact]
    public void The_camera_answers_a_blast_by_its_size()
    {
        var usual = Shake(Blast());
        Assert.InRange(usual, 0.02f, 0.2f);
        Assert.True(Shake(Blast(radius: 4)) > 2 * usual);
        Assert.Equal(0, Shake(Blast(shake: 0)));
        // Without a requester there is no shake, and neither is there for one tagged
        // ShapeGenerator, even if it is the player.
        Assert.Equal(0, Shake(Blast() with { RequestingActor = null }));
        unit.AddTag("ShapeGenerator");
        Assert.Equal(0, Shake(Blast()));
    }

    [Fact]
    public void The_players_blasts_are_felt_in_the_hand_but_not_each_of_a_series()
    {
        var stranger = new SceneObject("Stranger").AddComponent<StatelessActor>();
        // Of these four blasts and the one after the loop, the stranger's and the one without
        // HapticVibrate give no tick. One of the other three follows too closely on the one
        // before, which leaves two.
        foreach (var blast in new[] { Blast(), Blast(), Blast() with { RequestingActor = stranger },
            Blast() with { HapticVibrate = false } })
        {
            EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest", blast);
            game.Seconds(0.06f);
        }
        EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest", Blast());
        Assert.Equal(["Tick", "Tick"], vibrator.Told);

        BlastrixHaptic.IsEnabled = false;
        // After a full second, the spacing of ticks cannot be the reason for the silence. Only the
        // switch can.
        game.Seconds(1);
        EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest", Blast());
        BuzzwellsPlayer.PlayPredefinedHaptic(iOSPredefinedEffect.ImpactLight, AndroidPredefinedEffect.Pop);
        BlastrixHaptic.IsEnabled = true;
        BlastrixHaptic.PlayPreset((BlastrixHapticType)7);
        BlastrixHaptic.PlayPreset(BlastrixHapticType.Failure);
        Assert.Equal(["Tick", "Tick", "Click", "DoubleClick"], vibrator.Told);
    }

    [Fact]
    public void A_thing_can_shake_the_camera_as_it_appears_and_be_felt_in_the_hand()
    {
        var thing = new SceneObject("Thing");
        // Inactive before the components are added, so that adding them does not already count as
        // appearing.
        thing.SetActive(false);
        thing.AddComponent<ImpulseSource>();
        thing.AddComponent<ImpulseSourceActivateOnEnable>();
        game.Frames(2);
        Assert.Equal(Vector3.Zero, camera.Position);
        thing.SetActive(true);
        game.Frames(2);
        Assert.NotEqual(Vector3.Zero, camera.Position);

        thing.AddComponent<VibrateState>().CheckoutEnter(unit);
        thing.AddComponent<State_VibrateOnEnter>().CheckoutEnter(unit);
        Assert.Equal(["Click", "30 ms"], vibrator.Told);
    }

    // If an explosion keeps less than 0.675 of its radius, the bomb is too weak for the depth.
    [Fact]
    public void A_bomb_too_weak_for_the_depth_is_denied_now_and_then()
    {
        // With an original radius of 1, the radius is also the share that is kept. 0.7 is enough,
        // the first 0.6 is denied, and the second comes 0.1 s later, too soon to be denied again.
        foreach (var kept in new[] { 0.7f, 0.6f, 0.6f })
        {
            EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest",
                Blast(kept, shake: 0) with { OriginalExplosionRadius = 1, HapticVibrate = false });
            game.Seconds(0.1f);
        }
        Assert.Equal(["160 ms"], vibrator.Told);
        game.Seconds(0.2f);
        // The blast itself has no shake, so the movement comes from the denial, which is allowed
        // again by now.
        Assert.InRange(Shake(Blast(0.6f, shake: 0) with { OriginalExplosionRadius = 1 }), 0.01f, 0.2f);
    }
}
