/*
 * Checks how waiting bombs set each other off, how they leave the global list and how a button
 * triggers them. LoadChain builds the bomb and starts the control actor, and Lay then places bombs
 * along the x axis. Tests raise ExplodeBomb on one of them, let game time pass and compare the
 * recorded blasts with the bombs still listed in Waiting. Since bombs are pooled, some tests also
 * check that a reused one has lost its old links.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>Chain bombs of radius 6 that trigger their neighbours within half of that distance.</summary>
public class ChainBombTests : BombYard
{
    /// <summary>
    /// The radius of 6 is the bomb's 2 times the unit's 3, and the multiplier of 0.5 makes 3 the
    /// greatest distance between neighbours. The unit is moved to x = 90, far from the bombs.
    /// </summary>
    void LoadChain(string bomb = "", string control = """ "State_GlobalConnectedBombs" """)
    {
        Load(""" "ConnectedBombState" """, bomb, """
            { "type": "StopBlastrixUsableItem", "monoStateComponent": "Run/MultiStateComponent" }, { "type": "MNF_ConnectedBomb", "ConnectionRadiusMultiplier": 0.5 }
            """, others: [
            .. new[] { "Damage", "Effect", "EffectKeys" }.Select(file => GameFile($"core/effects/{file}.json")),
            ContentFile.FromText("Control.json", $$"""
                { "blueprint": {
                    "components": [{ "type": "CoreActor", "running": "Run" }, "CoreManifest", "GlobalConnectedBombsManifest"],
                    "children": [{ "name": "Run", "components": ["MultiStateComponent", {{control}}] }] } }
                """)]);
        unit.transform.Position = new(90, 0, 0);
        Begin("Control");
    }

    static CoreActor Begin(string blueprint)
    {
        var actor = Objects.Clone(Assets.Find<SceneObject>(blueprint)!).GetComponent<CoreActor>()!;
        actor.InitializeIfNot();
        actor.BeginIfNot();
        return actor;
    }

    /// <summary>
    /// Each bomb is moved before it begins, so that it starts its wait at its final place and not
    /// at the origin where Bomb puts it.
    /// </summary>
    Actor[] Lay(params float[] places) => [.. places.Select(x =>
    {
        var bomb = Bomb();
        bomb.transform.Position = new(x, 0, 0);
        bomb.BeginIfNot();
        return bomb;
    })];

    /// <summary>
    /// The bombs that have begun and have neither exploded nor been stopped.
    /// </summary>
    static SignalingList<IActor, IActor> Waiting => GlobalDataSets.GetDataSet<GlobalConnectedBombsDataset>().ConnectedBombs;

    [Fact]
    public void A_chain_bomb_triggers_its_neighbours_before_it_stops()
    {
        LoadChain();
        var bombs = Lay(0, 2.9f, 5.8f, 8.8f); // the last one is just out of reach
        EventRegistry.Raise(bombs[0], "ExplodeBomb");
        // The neighbour follows between 0.45 and 0.55 seconds after the first blast. An exploded
        // bomb leaves the list at once, but runs on until its neighbour has been triggered.
        game.Seconds(0.45f);
        Assert.Equal((1, true, 3), (blasts.Count, bombs[0].IsRunning, Waiting.Count));
        game.Seconds(0.1f);
        Assert.Equal((2, false, 2), (blasts.Count, bombs[0].IsRunning, Waiting.Count));
        game.Seconds(2);
        Assert.Equal(bombs[..3], blasts.Select(blast => blast.RequestingActor));
        Assert.Equal([bombs[3]], Waiting);
        bombs[3].StopIfNot();
        Assert.Empty(Waiting);
    }

    [Fact]
    public void A_chain_bomb_with_two_neighbours_explodes_once()
    {
        LoadChain();
        // The last bomb lies between the other two, 1 unit from each, so both of them try to
        // trigger it. It must still appear just once, at the end.
        var bombs = Lay(0, 2, 1);
        foreach (var bomb in bombs[..2]) EventRegistry.Raise(bomb, "ExplodeBomb");
        game.Seconds(2);
        Assert.Equal(bombs, blasts.Select(blast => blast.RequestingActor));
    }

    [Fact]
    public void A_reused_chain_bomb_does_not_trigger_its_old_neighbours()
    {
        LoadChain();
        var bombs = Lay(0, 1);
        // From 20 units away, its blast must not reach the bomb at 1, although they were
        // neighbours before.
        Reuse(bombs[0], at: 20);
        EventRegistry.Raise(bombs[0], "ExplodeBomb");
        game.Seconds(2);
        Assert.Equal([bombs[1]], Waiting);
    }

    [Fact]
    public void A_reused_chain_bomb_is_not_triggered_by_an_old_neighbour()
    {
        LoadChain();
        var bombs = Lay(0, 1);
        EventRegistry.Raise(bombs[0], "ExplodeBomb");
        // Falls within the delay of the chain, when the first bomb has exploded but has not yet
        // triggered the second.
        game.Seconds(0.2f);
        Reuse(bombs[1], at: 20);
        game.Seconds(2);
        Assert.Equal([bombs[1]], Waiting);
    }

    /// <summary>
    /// Stopping returns the bomb to the pool, and the assertion makes sure that the next one laid
    /// really is the same object. Otherwise the tests would pass without any reuse.
    /// </summary>
    void Reuse(Actor bomb, float at)
    {
        bomb.StopIfNot();
        Assert.Same(bomb, Lay(at)[0]);
    }

    // With repeated events, it would restart its delay each time and never explode.
    [Fact]
    public void A_chain_bomb_with_a_delay_is_triggered_only_once_by_other_blasts()
    {
        LoadChain(""" "ExplosionDelay": 0.4, """,
            """ { "type": "State_GlobalExplosionControl", "damageBlueprint": "Damage" }, "State_GlobalConnectedBombs" """);
        var bomb = Lay(1)[0];
        EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest", new(default, 1, 0, Color.White, 0, null, 0)); // at its very edge
        // Longer than the delay of 0.4, so a triggered bomb would have exploded by now. The single
        // blast is the one raised above.
        game.Seconds(1);
        Assert.Single(blasts);
        EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest", new(default, 1.1f, 0, Color.White, 0, null, 0));
        game.Seconds(1);
        // The two blasts raised by the test have no requesting actor. The bomb follows once, after
        // the second of them, which reaches 1.1 and thus past its place at 1.
        Assert.Equal([null, null, bomb], blasts.Select(blast => blast.RequestingActor));
    }

    [Fact]
    public void The_button_triggers_the_first_chain_bomb_while_any_is_waiting()
    {
        LoadChain();
        var button = new SceneObject("Button").AddComponent<Button>();
        var hud = new SceneObject("Hud").AddComponent<StatelessActor>();
        var state = hud.sceneObject.AddComponent<State_ControlExplodeConnectedBombsButton>();
        // Sets the state's button through the field table, in place of a blueprint.
        FieldTable.Find(typeof(State_ControlExplodeConnectedBombsButton), "explodeConnectedBombsButton")!.Set(state, button);
        state.CheckoutEnter(hud);
        EventRegistry.Raise("ShowChainBombButton");
        Assert.False(button.sceneObject.ActiveSelf);

        var bombs = Lay(0, 9);
        EventRegistry.Raise("ShowChainBombButton");
        Assert.True(button.sceneObject.ActiveSelf);
        button.Click();
        // No game time passes between the click and this check, so the bomb explodes and the
        // button hides immediately.
        Assert.Equal((bombs[0], false), (blasts.Single().RequestingActor, button.sceneObject.ActiveSelf));

        EventRegistry.Raise("ShowChainBombButton"); // the other one was too far away for the chain
        Assert.True(button.sceneObject.ActiveSelf);
    }
}
