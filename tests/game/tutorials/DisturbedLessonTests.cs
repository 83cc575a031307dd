using Engine;
using Norvane;

namespace Blastrix.Tests;

/// <summary>
/// When a step of the feature tutorials is first shown, the game gets random input, a quit or a kill. The scripted player must still finish
/// all of them. <c>BLASTRIX_LESSONS=all</c> tests more seeds.
/// </summary>
public class DisturbedLessonTests(ITestOutputHelper output) : GameStart
{
    const float LongestPlay = 45 * 60;

    public static TheoryData<int> Seeds => Environment.GetEnvironmentVariable("BLASTRIX_LESSONS") == "all" ? [1, 2, 3, 4, 5, 6] : [1];

    static DS_TutorialPersistent Progress => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();

    /// <summary>The target of the hand, or the dialogue or hint that is shown.</summary>
    static string? ShownStep => Progress.InitialStage != InitialTutorialStage.Completed ? null
        : FocusRequestProvider.FocusedButton is { } button ? $"{FocusedSteps.LastOrDefault()}: {button.name}"
        : BrixGameStateProvider.IsPlayerReleased ? FocusedSteps.LastOrDefault() : null;

    static IEnumerable<string> FocusedSteps => DS_Tutorial.GlobalSingle.GetFocusTutorial().Select(step => step.TutorialName);

    [Theory]
    [MemberData(nameof(Seeds))]
    public void A_new_player_learns_the_marker_Power_and_special_bombs(int seed)
    {
        isNewcomer = true;
        Start();
        Play("state Release");
        PlayDisturbed(seed, () => Progress is
        {
            PowerUpgradeStage: PowerUpgradeTutorialStage.Completed, SpecialBombStage: SpecialBombTutorialStage.Completed,
            SonarMarkerTutorialCompleted.Value: true, IsMissionOpenedShown.Value: true,
            // This hint is only shown in runs from the surface.
        } && (Progress.BombToggleTutorialCompleted || PlayerStatus.IsAtBase && PlayerStatus.Depth > 10));
    }

    [Theory]
    [MemberData(nameof(Seeds))]
    public void Lessons_that_are_all_due_at_once_take_turns_and_end(int seed)
    {
        Start();
        Play("state Release\nwait 1\nteach Unit\nteach Rune\nteach Box\nteach BombUpgrade\nteach Map\nlevel 2\nnolevels\nstory 2\nclaim");
        Play("power 250\nunlock SparkRune\ngive WoodenBox 3\ngive Coin 100000\nwait 1");
        Restart(isKilled: false);
        PlayDisturbed(seed, isRunShort: true, isDone: () => State_AbilityPanelSonarTutorial.EverUsedSonar && Progress is
        {
            BlastrixSelectTutorialCompleted: true, RuneSelectTutorialCompleted: true, MapSelectTutorialCompleted: true,
            OpenItemBoxTutorialCompleted.Value: true, BombUpgradeTutorialCompleted.Value: true,
        });
    }

    void PlayDisturbed(int seed, Func<bool> isDone, bool isRunShort = false)
    {
        var (input, seen, player) = (new RandomInput(seed), new HashSet<string>(), new ScriptedPlayer());
        while (!isDone())
        {
            Assert.True(player.Timeline.Seconds < LongestPlay, $"The lessons do not end; last was {ShownStep}.");
            player.Tick();
            game.Frames();
            if (!PlayerStatus.IsInRun && !PlayerStatus.IsAtBase) continue;
            if (isRunShort && PlayerStatus.IsInRun && player.Timeline.Round.RunSeconds > 5)
                player.Timeline.Round.Ending ??= RunEnding.Errand;
            if (ShownStep is not { } step) continue;
            Assert.True(FocusedSteps.DistinctBy(name => name.Split('_')[0]).Count() <= 1,
                $"Lessons pile up: {string.Join(", ", FocusedSteps)}.");
            if (!seen.Add(step)) continue;

            // With three consecutive seeds, each step gets each kind of disturbance.
            var treatment = (seed + seen.Count) % 3;
            output.WriteLine(
                $"{player.Timeline.Seconds:0} s, {step}: {(treatment == 0 ? "killed" : treatment == 1 ? "fumbled" : "fumbled and quit")}");
            player.Hands.Steer(default);
            if (treatment > 0) input.Fumble(game, 30);
            if (treatment != 1) Restart(isKilled: treatment == 0);
            player = new(player);
        }
    }

    void Restart(bool isKilled)
    {
        if (isKilled) Kill();
        else Quit();
        isNewcomer = true;
        Start();
        Assert.True(game.Until(() => PlayerStatus.IsInRun || PlayerStatus.IsAtBase, 30), "The game does not start.");
    }
}
