/*
 * Fires single bombs in a running dig and judges them by the explosion signals they raise. Fire
 * starts the game, opens a pocket in the rock, selects the bomb, stores its base values in
 * numbers, registers a listener that fills blasts, and then presses Space. A test calls it first,
 * advances time through Play and game, and compares the collected positions and radii with
 * numbers. BeamStepTests needs no game and checks the step calculation that the beam tests use for
 * their expected counts.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Where and when flames, beams and large explosions occur, on the real map.</summary>
public class LateBombTests : SavedDig
{
    /// <summary>
    /// Fire loads this blueprint at each start, but only the test in which the unit is taken over
    /// creates an actor from it.
    /// </summary>
    static readonly ContentFile takeover = ContentFile.FromText("Takeover.json", """
        { "blueprint": { "components": ["StatelessActor", { "type": "MNF_BlastrixMovementModule", "ModulePriority": "GameMode" }] } }
        """);

    /// <summary>
    /// In order of arrival. The listener is registered after the pocket is dug and the bomb
    /// selected, so earlier signals are not in here.
    /// </summary>
    readonly List<ExplosionSignalArgs> blasts = [];
    /// <summary>
    /// Null until Fire has selected a bomb.
    /// </summary>
    BombAttributes numbers = null!;

    static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    static DS_Blastrix Slots => Unit.GetDataSet<DS_Blastrix>();
    static Vector3 Place => Unit.MovementTransform.Position;

    static bool IsRimHot => Material.Shared.GetFloat("_HeatWidth") > 0;

    [Fact]
    public void Laser_mania_eats_outwards_along_every_beam_and_its_rims_cool_down()
    {
        Fire("LaserBeamMania");
        Assert.True(game.Until(() => blasts.Count > 0));
        var centre = Place;
        var lights = (GMS_BlastrixLightProvider)GlobalServices.GetService<IBlastrixLightProvideService>();
        Assert.Single(lights.DynamicLightRequests);
        Play("calm");

        // Chunking relies on the beams advancing together: each group of ProjectileCount signals
        // is one ring, with one blast per beam.
        var rings = blasts.Chunk(numbers.ProjectileCount).ToList();
        Assert.Equal(BeamSteps.Of(numbers.Radius, numbers.Range, 1).Count, rings.Count);
        // The first blast sets the step length. With a step of 0.75, the third ring (index 2) must
        // lie 2.25 from the centre.
        var step = Vector3.Distance(centre, blasts[0].Position);
        foreach (var (index, ring) in rings.Index())
            Assert.All(ring, blast => Assert.Equal(step * (index + 1), Vector3.Distance(centre, blast.Position), 0.01f));
        Assert.Empty(Objects.FindAll<LaserBeamVFX>());
        Assert.Empty(lights.DynamicLightRequests);
        // The rims must outlast the beams and the light request, and then cool down within five
        // seconds.
        Assert.True(IsRimHot);
        Assert.True(game.Until(() => !IsRimHot, 5));
    }

    [Fact]
    public void The_mobile_laser_holds_its_aim_and_burns_what_stands_in_the_beam_but_not_the_unit()
    {
        Fire("MobileLaserGun");
        var ownHealth = Unit.GetDataSet<NumericAttributeDataSet>().Current;
        // W is held while the beam burns. Blasts that stay within 0.05 of the unit's height show
        // that steering does not tilt it.
        Play("down W");
        Assert.True(game.Until(() => blasts.Count == BeamSteps.Of(numbers.Radius, numbers.Range, 1).Count));
        Assert.All(blasts, blast => Assert.Equal(Place.Y, blast.Position.Y, 0.05f));
        game.Seconds(0.3f);

        var target = Objects.Clone(Assets.Find<SceneObject>("PracticeTarget")!).GetComponent<Actor>()!;
        // The launcher points right, so two units to the right is inside the beam, which has
        // already reached its full length.
        target.transform.Position = Place + new Vector3(2, 0, 0);
        target.InitializeIfNot();
        target.BeginIfNot();
        var health = target.GetDataSet<NumericAttributeDataSet>();
        var before = health.Current;
        Assert.True(game.Until(() => health.Current < before, 0.3f));
        Assert.Equal(ownHealth, Unit.GetDataSet<NumericAttributeDataSet>().Current);
    }

    [Fact]
    public void The_flame_lands_on_the_rock_ahead_in_pairs_and_never_beyond_its_reach()
    {
        Fire("FlameGun");
        Assert.True(game.Until(() => blasts.Count == 2));
        Assert.InRange(blasts[0].Position.X - Place.X, 0.3f, 2.5f);
        Assert.True(blasts[1].Position.Y > blasts[0].Position.Y);
        Play("calm");

        // An even count means that no pair is cut off, so blasts[^2] below is the first blast of
        // the last pair.
        Assert.Equal(0, blasts.Count % 2);
        // Ten pairs come per second, plus at most one: a duration of 2 allows 20 or 21 pairs.
        Assert.InRange(blasts.Count / 2, numbers.Duration * 10, numbers.Duration * 10 + 1);
        // The last flame may still touch the rough wall of its own tunnel.
        Assert.InRange(Vector3.Distance(Place, blasts[^2].Position), numbers.Range - 1, numbers.Range + 0.3f);
    }

    [Fact]
    public void The_turret_hovers_through_all_its_shots_and_folds_up_also_when_cut_short()
    {
        Fire("LaserTurret");
        var stand = Unit.GetDataSet<DS_BlastrixSkinOwner>().ActiveSkinInstance!.transform.Find("Look/Stand")!;
        Assert.True(game.Until(() => blasts.Count == 1));
        var hover = Place;
        Assert.True(game.Until(() => blasts.Count == 30));
        // Compared without tolerance, so a recoil or a slow fall between shots 1 and 30 fails
        // here.
        Assert.Equal(hover, Place);
        Play("calm\nwait 1");
        Assert.Equal(30, blasts.Count);

        // A second use, which selecting another bomb interrupts. The stand's horizontal scale is 1
        // when unfolded and 0 when folded up.
        Play("tap Space\nwait 1");
        Assert.Equal(1, stand.LocalScale.X, 0.01f);
        Play("bomb DefaultBomb\nwait 0.5");
        Assert.Equal(0, stand.LocalScale.X, 0.01f);
    }

    [Fact]
    public void The_melting_nova_sinks_glowing_and_its_nova_keeps_the_bomb_slot()
    {
        Fire("MeltingSuperNova");
        var (melting, top) = (Slots.ActiveUsableInstance, Place.Y);
        var shell = Unit.GetDataSet<DS_BlastrixSkinOwner>().ActiveSkinInstance!.transform.Find("Look/Body")!
            .GetComponent<SpriteRenderer>()!;
        game.Seconds(1);
        Assert.NotEqual(Color.White, shell.Color);

        Assert.True(game.Until(() => !melting!.IsRunning));
        // The melting stage has stopped, yet the slot is still filled, which keeps it occupied
        // until the nova is over.
        Assert.NotNull(Slots.ActiveUsableInstance);
        Assert.True(top - Place.Y > 3);
        Assert.Equal(Color.White, shell.Color);
        Play("calm");
        // The radius limit of 3 separates the nova from smaller blasts, which may occur as well.
        Assert.Single(blasts, blast => blast.OriginalExplosionRadius > 3);
    }

    [Fact]
    public void The_nova_of_a_destroyed_unit_never_bursts()
    {
        Fire("MeltingSuperNova");
        var melting = Slots.ActiveUsableInstance;
        // Waits until the slot has let go of the melting stage, so that the wreck falls into the
        // time before the nova bursts.
        Assert.True(game.Until(() => Slots.ActiveUsableInstance != melting));
        Play("wreck");
        Assert.Null(Slots.ActiveUsableInstance);
        game.Seconds(1);
        Assert.DoesNotContain(blasts, blast => blast.OriginalExplosionRadius > 3);
    }

    [Fact]
    public void The_nuke_whitens_the_screen_once_and_leaves_no_ore_hanging_in_its_cavern()
    {
        Fire("NuclearBomb");
        var whiteout = Assets.Find<MaterialRenderFeature>("WhiteoutPass")!;
        Assert.True(game.Until(() => whiteout.IsActive));
        Play("calm\nwait 1");

        var blast = Assert.Single(blasts);
        Assert.False(whiteout.IsActive);
        // Only the inner 80 percent of the blast radius counts, which leaves out ore at the edge:
        // with a radius of 10, ore up to 8 away is checked.
        var ore = Objects.FindAll<Actor>().FindAll(actor => actor.IsRunning && actor.TryGetDataSet<DS_MineResource>() is not null
            && Vector3.Distance(actor.transform.Position, blast.Position) < 0.8f * blast.ExplosionRadius);
        // Without this, the check below would also pass if no ore had been found.
        Assert.NotEmpty(ore);
        Assert.All(ore, piece => Assert.Equal(0, piece.GetDataSet<NumericAttributeDataSet>().Current));
    }

    [Fact]
    public void The_widest_nuke_also_cuts_the_next_tile()
    {
        // Height of the border between two tiles. The unit is put 11.5 above it, at -30.5, and the
        // rock must be gone 0.7 below it, at -42.7.
        const float Border = -42;
        Start();
        Play($"state Release\nnolevels\nnofinds\npower 1000\nrune ThunderRune\nbomb NuclearBomb 4\nput 0 {Border + 11.5f}\nwait 1\ntap Space\nwait 4");
        Play($"put 10 {Border - 5}\nwait 2");
        Assert.Null(Physics.OverlapPoint(new(0, Border - 0.7f), BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround)));
    }

    /// <summary>
    /// The seconds count from the moment Fire returns and must end while the bomb still charges, or
    /// a blast would already be in the list.
    /// </summary>
    [Theory]
    [InlineData("NuclearBomb", 1.5f)] // in its second stage
    [InlineData("SuperNova", 0.4f)]
    [InlineData("LaserBeamMania", 0.4f)]
    [InlineData("MobileLaserGun", 0.8f)]
    public void A_bomb_that_loses_the_unit_while_it_charges_never_explodes(string bomb, float seconds)
    {
        Fire(bomb);
        game.Seconds(seconds);
        var module = Objects.Clone(Assets.Find<SceneObject>("Takeover")!).GetComponent<Actor>()!;
        module.InitializeIfNot();
        // The module has GameMode priority and must get control, or the test would prove nothing
        // about losing the unit.
        Assert.True(Unit.GetDataSet<IBlastrixMovementController>().TryRequestTakeControl(module));
        game.Seconds(2);

        Assert.Empty(blasts);
        Assert.Empty(BombPlayCommands.LiveBombs);
    }

    /// <summary>Fires from a hole in the rock, with the launcher pointing right.</summary>
    void Fire(string bomb)
    {
        Start(null, takeover);
        Play($"state Release\npocket 0 -30\nwait 1.5\nbomb {bomb}\nwait 0.1");
        numbers = Item(bomb).GetDataSet<DS_BombAttributesItem>().BaseAttributes;
        // Must come before Space is pressed, or the first blasts could be missed.
        EventRegistry<ExplosionSignalArgs>.Register("ExplosionRequest", (_, blast) => blasts.Add(blast));
        Play("tap Space");
        // Tests read the active instance right after this call, so it waits up to a second for the
        // slot to be filled.
        Assert.True(game.Until(() => Slots.ActiveUsableInstance is not null, 1));
    }
}

public class BeamStepTests
{
    /// <summary>
    /// The expected width is 0.75 x radius x depth factor: 0.75 x 1.3 x 0.6 = 0.585. The count
    /// leaves out the factor and rounds down: 10 / 0.75 gives 13, and 3.9 / 0.975 gives 4. A range
    /// shorter than one step, a radius of 0 or a factor of 0 gives no steps.
    /// </summary>
    [Theory]
    [InlineData(1, 10, 1, 0.75f, 13)]
    [InlineData(1.3f, 3.9f, 0.6f, 0.585f, 4)] // the pressure shortens the steps, but does not change their number
    [InlineData(1, 0.7f, 1, 0.75f, 0)]
    [InlineData(1, 10, 0, 0, 0)]
    [InlineData(0, 10, 1, 0, 0)]
    public void A_beam_is_cut_in_overlapping_steps(float radius, float range, float depthFactor, float width, int count)
    {
        var steps = BeamSteps.Of(radius, range, depthFactor);
        Assert.Equal(width, steps.Width, 0.001f);
        Assert.Equal(count, steps.Count);
    }
}
