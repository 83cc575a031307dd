namespace Norvane.Tests;

public class LivingMachineTests : Workshop
{
    class LifePhase : MonoStateComponent
    {
        protected override void OnEnter() => trace.Add(name);
        public void Finish() => FinishIfNot();
    }

    class Living : TemplateSingleDataManifest<LivingDataSet>;

    const string phases = """
        , { "name": "Alive", "components": ["LifePhase"] }, { "name": "Dying", "components": ["LifePhase"] },
        { "name": "Dead", "components": ["LifePhase"] }, { "name": "Revive", "components": ["LifePhase"] },
        { "name": "Follower", "children": [
            { "name": "alive", "components": ["LifePhase"] }, { "name": "dying", "components": ["LifePhase"] },
            { "name": "dead", "components": ["LifePhase"] }, { "name": "revive", "components": ["LifePhase"] } ] }
        """;

    CoreActor Body() => Boss("""
        "GOMultiState",
        { "type": "TarvosLivingStatusFSM", "alive": "Follower/alive", "dying": "Follower/dying", "dead": "Follower/dead", "revive": "Follower/revive" },
        { "type": "TarvosLivingFSM", "alive": "Alive", "dying": "Dying", "dead": "Dead", "revive": "Revive" }
        """, phases, """ "Living", """);

    [Fact]
    public void A_life_ends_and_begins_again_and_its_follower_keeps_up()
    {
        var boss = Body();
        var life = boss.GetDataSet<ILivingDataSet>();
        boss.BeginIfNot();
        life.ShouldReviveTrigger = true;    // only counts when dead
        game.Frames(2);
        life.ShouldReviveTrigger = false;
        Assert.Equal("alive Alive", Traced());

        life.ShouldDieTrigger = true;
        game.Frames(2);
        Assert.Equal((true, false, false), (life.IsDying, life.IsDead, life.ShouldDieTrigger));
        Finish("Dying");
        Assert.Equal((false, true), (life.IsDying, life.IsDead));
        Assert.Equal("dying Dying dead Dead", Traced());

        life.ShouldReviveTrigger = true;
        game.Frames(2);
        Assert.Equal((false, true), (life.IsDead, life.IsReviving));
        Finish("Revive");
        Assert.True(life.IsAlive);
        Assert.Equal("revive Revive alive Alive", Traced());

        void Finish(string phase)
        {
            boss.GetComponentsInChildren<LifePhase>().First(state => state.name == phase).Finish();
            game.Frames(2);
        }
    }

    [Fact]
    public void An_actor_can_start_dead()
    {
        var boss = Body();
        boss.GetDataSet<ILivingDataSet>().IsDead = true;
        boss.BeginIfNot();
        game.Frames();
        Assert.Equal("dead Dead", Traced());
    }
}
