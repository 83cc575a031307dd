using Engine;

namespace Blastrix.Tests;

public class MainPoolTests : GameStart
{
    [Fact]
    public void The_first_blast_finds_its_looks_ready()
    {
        Start();
        Until("GameModeStarted");
        foreach (var name in new[] { "BombBlast", "BlastPieces", "BlastSmoke", "BlastDust", "Damage" })
            Assert.True(GlobalDataSets.GetDataSet<IGOPool>().ContainsPoolAndHasAvailableObject(Assets.Find<SceneObject>(name)!), name);
    }
}
