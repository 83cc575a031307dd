using Engine;
namespace Blastrix.Tests;
public class ProbeTests : GameStart
{
    [Fact]
    public void Turrets()
    {
        StartFromAct(5);
        var log = new List<string>();
        var player = new ScriptedPlayer();
        float hp = 0; var inRun = false;
        try {
        game.Until(() => { player.Tick();
            if (BRIXPlayerHelper_Blastrix.BlastrixActor is not { } unit) return false;
            var now = unit.GetDataSet<NumericAttributeDataSet>().Current;
            var t = Objects.FindAll<Actor_EnemyTurret>().MinBy(t => Math.Abs(t.transform.Position.Y - PlayerStatus.Position.Y));
            if (now < hp && t is not null && Math.Abs(t.transform.Position.Y - PlayerStatus.Position.Y) < 6) log.Add($"  {Clock.Now:F1} {hp}>{now} at {PlayerStatus.Position:F1} {player.Doing?.GetType().Name} {PlayerStatus.Unit.SelectedBombKey?.name} bombs {PlayerStatus.DefaultBombsLeft} turret {t.transform.Position} {t.GetDataSet<NumericAttributeDataSet>().Current}");
            if (inRun && !PlayerStatus.IsInRun) log.Add($"{Clock.Now:F0} end {PlayerStatus.Position} {now}");
            (hp, inRun) = (now, PlayerStatus.IsInRun);
            return PlayerStatus.Position.Y is < -415 and > -500 && Clock.Now > 200; }, 800);
        } finally { File.WriteAllLines("/tmp/en-probe.txt", log); }
    }
}
