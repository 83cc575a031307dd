using Engine;

namespace Blastrix.Tests;

public class TutorialsControlTests : GameStart
{
    [Theory]
    [InlineData(InitialTutorialStage.Rebase, SpecialBombTutorialStage.Completed, true, false)]
    [InlineData(InitialTutorialStage.Completed, SpecialBombTutorialStage.BuyBomb, false, true)]
    public void Only_unfinished_tutorials_run(InitialTutorialStage first, SpecialBombTutorialStage bomb, bool firstRuns, bool bombRuns)
    {
        Start();
        Until("GameModeStarted");
        var control = Objects.FindAll<State_TutorialsControl>().Single().Actor;
        var (progress, tutorials) =
            (GlobalDataSets.GetDataSet<DS_TutorialPersistent>(), GlobalDataSets.GetDataSet<DS_TutorialInGameReferences>());
        control.StopIfNot();
        (progress.InitialStage, progress.SpecialBombStage) = (first, bomb);

        control.BeginIfNot();
        Assert.Equal(firstRuns, tutorials.InitialTutorialActor.IsRunning);
        Assert.Equal(bombRuns, tutorials.SpecialBombTutorialActor.IsRunning);
        control.StopIfNot();
        Assert.False(tutorials.InitialTutorialActor.IsRunning || tutorials.SpecialBombTutorialActor.IsRunning);
    }
}
