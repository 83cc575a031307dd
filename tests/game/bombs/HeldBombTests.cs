/*
 * Plays the two bombs that act during a touch or while the fire key is held. StartIn runs a script
 * that digs a place and sets up the unit, Steer aims or leads, and Play sends further touches,
 * keys and waits. The hook bomb explodes on release at the end of its rope, whereas the saber cuts
 * as long as it is out and counts as one use each time. Tests compare the recorded blasts, the
 * number of uses and the position of the unit.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The harpoon and the light saber, which work while the finger is pressed.</summary>
public class HeldBombTests : UnitAtWork
{
    [Fact]
    public void The_hook_bomb_explodes_where_the_rope_ends_and_wider_after_a_run_up()
    {
        // The puts dig a shaft upwards from -36, and the last one brings the unit back to its
        // bottom, so the hook has free space above it.
        StartIn("put 0 -36 1.5\nput 0 -34 1.5\nput 0 -32 1.5\nput 0 -36 1.5");
        Play("bomb HookBomb");
        var start = UnitPosition;
        Steer(0, 1);
        game.Seconds(1);
        var target = Objects.FindAll<HookBehaviour>().Single().transform.Position;
        Assert.True(target.Y > start.Y + 5);
        // While the player aims, only the hook travels. The unit hangs still.
        Assert.Equal(start.Y, UnitPosition.Y, 0.1f);
        Play("release\nwait 0.1\ncalm");
        var afterRunUp = Assert.Single(blasts);
        Assert.InRange(Vector3.Distance(target, afterRunUp.Position), 0, 0.55f);
        // After the long run-up, the radius is three times the original one. Without an aim, it
        // stays between 1 and 1.2 times.
        Assert.Equal(3 * afterRunUp.OriginalExplosionRadius, afterRunUp.ExplosionRadius, 0.01f);

        // Without an aim, the hook stays at the unit.
        blasts.Clear();
        Play("wait 2\nclick 1200 1200\nwait 0.1\ncalm");
        Assert.InRange(Assert.Single(blasts).ExplosionRadius / afterRunUp.OriginalExplosionRadius, 1, 1.2f);

        // If the unit refuses a shot, the harpoon must not stay active.
        Play("wait 0.5");
        Steer(0, 1);
        // A cooldown makes the unit refuse the shot on release. The harpoon must still let go of
        // the body and give control back to the default module.
        Unit.GetDataSet<DS_Blastrix>().RemainingCooldown = 5;
        Play("wait 0.2\nrelease\nwait 0.1");
        Assert.False(Movement.Rigidbody!.FreezePosition);
        Assert.Same(Movement.DefaultModule, Movement.ActiveModule);
    }

    /// <summary>
    /// The outcome with keys must not depend on the input mode, so both run through the same steps.
    /// </summary>
    [Theory]
    [InlineData(PlayerBlastrixExplodeInputState.ExplosionDisabled)]
    [InlineData(PlayerBlastrixExplodeInputState.ExplodeOnInputRelease)]
    public void With_keys_the_hook_bomb_is_aimed_while_the_fire_key_is_held(PlayerBlastrixExplodeInputState mode)
    {
        StartIn("put 3 -30 1.5\nput 1.5 -30 1.5\nput 0 -30 1.5\nput 0 -32 1.5\nput 0 -34 1.5\nput 0 -33 1.5");
        Play("bomb HookBomb");
        Unit.GetDataSet<DS_PlayerBlastrix>().ExplodeInputState = mode;
        var uses = 0;
        Unit.GetDataSet<DS_Blastrix>().onBlastrixUsedUsableItem += _ => uses++;
        var start = UnitPosition;
        // Steering keys alone neither use the bomb nor hold the unit in place.
        Play("down D\nwait 0.3\nup D\ndown A\nwait 0.3\nup A\nwait 1");
        Assert.Equal(0, uses);
        Assert.False(Movement.Rigidbody!.FreezePosition);

        // The fire key starts the aiming and W directs it. The use is counted only when the key is
        // let go.
        Play("put 0 -33\ndown Space\nwait 0.5\ndown W\nwait 0.5");
        Assert.Equal(0, uses);
        blasts.Clear();
        Play("up Space\nwait 0.1\ncalm\nup W");
        Assert.Equal(1, uses);
        Assert.True(Assert.Single(blasts).Position.Y > start.Y + 2);

        // A tap while steering shoots as far.
        Play("put 0 -33\nwait 1\ndown W\nwait 0.2\ntap Space\nwait 0.2\ncalm\nwait 1\nup W\nwait 1");
        Assert.Equal(2, uses);
        Assert.True(blasts[^1].Position.Y > start.Y + 2);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_hook_pulls_the_unit_only_after_a_hit_and_returns_to_its_gun(bool pulls)
    {
        StartIn("put 0 -36 1.5\nput 0 -34 1.5\nput 0 -36 1.5");
        Play("bomb HookBomb");
        Steer(0, 1);
        game.Seconds(1);
        var hook = Objects.FindAll<HookBehaviour>().Single();
        // Taken before the flight, because the hook leaves its gun and its position then no longer
        // tells the target.
        var (gun, parent, target) = (hook.Actor.GetDataSet<DS_HarpoonGun>(), hook.transform.Parent, hook.transform.Position.Y);
        Assert.True(gun.Harpoon.DoesHit);
        Play("move 1200 1200");

        // The test runs the hook's routines itself, first the flight and then one of the two ways
        // back, and waits for the end of each before it goes on.
        var flight = hook.StartRoutine(hook.FireHook(didHit: false));
        Assert.True(game.Until(() => flight.IsEnded));
        Assert.True(gun.Grapple.Line.enabled);
        var pull = hook.StartRoutine(pulls ? hook.PullHookAndMove() : hook.PullEmptyHook());
        Assert.True(game.Until(() => pull.IsEnded));

        // Only PullHookAndMove brings the unit to within 0.6 of the target. After either way back,
        // the hook has its old parent again and the rope is hidden.
        Assert.Equal(pulls, target - UnitPosition.Y < 0.6f);
        Assert.Same(parent, hook.transform.Parent);
        Assert.False(gun.Grapple.Line.enabled);
    }

    [Fact]
    public void The_saber_opens_before_it_cuts_and_costs_one_bomb_a_touch()
    {
        StartIn("pocket 0 -30");
        var icon = new IconRequester("Default");
        var flyingIcon = new IconRequester("ItemFlow");
        var charge = Item("DefaultBombCharge").GetDataSet<DS_ItemIconGetter>();
        // Both requesters ask before the saber is selected. The "Default" one has to be told of
        // the change, while the "ItemFlow" one keeps the icon of the default bomb.
        charge.RequestItemIcon(icon);
        charge.RequestItemIcon(flyingIcon);
        Play("bomb LightSaber");
        Assert.Equal("LightSaber", icon.Icon!.name);
        Assert.Equal("DefaultBomb", flyingIcon.Icon!.name);

        var uses = 0;
        Unit.GetDataSet<DS_Blastrix>().onBlastrixUsedUsableItem += _ => uses++;
        Steer(1, 0);
        game.Seconds(0.4f);
        // The saber is still opening after 0.4 s and must not cut yet.
        Assert.Empty(blasts);
        game.Seconds(3);
        Assert.True(UnitPosition.X > 2, "The unit cannot follow its blade.");

        // Two frames let the last cut finish before the list is cleared. Any blast after that
        // would come from a saber that is still out.
        Play("release\nwait 2 frames");
        blasts.Clear();
        game.Seconds(1);
        Assert.Empty(blasts);
        Assert.Empty(BombPlayCommands.LiveBombs);
        Assert.Equal(1, uses);

        // Keys only steer. The saber is out while the fire key is held.
        Play("down D\nwait 0.3\nup D\ndown A\nwait 1");
        Assert.Equal(1, uses);
        // A change of direction while the key is held keeps the same saber: one more use and one
        // live bomb.
        Play("down Space\nwait 1.5\nup A\ndown D\nwait 1");
        Assert.Equal(2, uses);
        Assert.Single(BombPlayCommands.LiveBombs);
        Play("up Space\nwait 1.5");
        Assert.Empty(BombPlayCommands.LiveBombs);
        Play("up D\nwait 0.5\nclick 300 2550\nwait 1"); // on the coins
        Assert.Equal(2, uses);
        Play("down Space\nwait 2\nup Space\nwait 1");
        Assert.Equal(3, uses);
        Assert.Empty(BombPlayCommands.LiveBombs);
    }

    [Theory]
    [InlineData("", 14, 24)]                                                              // through rock
    [InlineData("put 0 -90 1.5\nput 0 -88\nput 0 -86\nput 0 -84\nput 0 -82\n", 22, 60)] // through the air first
    public void The_saber_pulls_the_unit_steadily_through_rock_but_does_not_slow_its_fall(string shaft, float least, float most)
    {
        StartIn($"power 400\nnofinds\n{shaft}pocket 0 -80\nbomb LightSaber\nwait 0.6\ndown S\ndown Space");
        var (start, exp) = (UnitPosition.Y, GlobalServices.GetService<IPlayerExpService>());
        // Read while the key is already held. The count must rise before it is let go.
        var earned = exp.TotalExpCount;
        game.Seconds(5);
        Assert.InRange(start - UnitPosition.Y, least, most);
        Assert.True(exp.TotalExpCount > earned, "The experience waits for the end of the cut.");
    }

    [Fact]
    public void Who_goes_home_while_the_saber_cuts_gets_the_experience_for_it()
    {
        Start();
        Play("state Release\nnofinds\npower 400\npocket 0 -20\nbomb LightSaber\nwait 0.5");
        var exp = GlobalServices.GetService<IPlayerExpService>();
        var before = exp.ExpCountInLevel;
        // H is tapped while the saber still cuts, and the keys are let go only afterwards. The
        // experience must have arrived once the unit is home.
        Play("down S\ndown Space\nwait 2.5\ntap H\nup Space\nup S\nwait 3");
        Assert.True(exp.ExpCountInLevel > before);
    }

    [Theory]
    [InlineData(1, 1, true)]
    [InlineData(0, -1, false)]
    public void In_rock_that_is_too_hard_the_saber_leads_up_but_not_down(float x, float y, bool leadsOn)
    {
        // With power 0 at this depth, the rock is too hard to cut. The unit must still get more
        // than 2 units away when led up, but not when led down.
        StartIn("power 0\npocket 0 -80\nbomb LightSaber");
        var start = UnitPosition.Y;
        Steer(x, y);
        game.Seconds(6);
        Assert.Equal(leadsOn, Math.Abs(UnitPosition.Y - start) > 2);
    }

    /// <summary>
    /// Keeps the last icon it was sent, so a test can see which one is shown at the moment.
    /// RequestID decides which kind of icon it gets.
    /// </summary>
    sealed record IconRequester(string RequestID) : IIconRequester
    {
        public Sprite? Icon { get; private set; }
        public int RequestedItemCount => 1;
        public void OnIconReceived(Sprite? icon) => Icon = icon;
    }
}
