namespace Blastrix;

/// <summary>
/// Sets the tutorial progress of a save that has none yet: nothing completed for a new player, everything for an experienced one.
/// </summary>
public class SAB_FirstTutorialSave : AmbrelApplicationBehaviour
{
    public override void OnApplicationInjected(bool wasInjected)
    {
        base.OnApplicationInjected(wasInjected);
        if (SaveHealth_Tutorial.HasSavedProgress) return;

        // Versions without tutorials only saved the progress when it changed.
        var hasPlayed = GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelIndex > 0;
        var progress = GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
        if (hasPlayed || Lessons.AreSkipped) CompleteLessons(progress);
        progress.SaveData(null);
    }

    static void CompleteLessons(DS_TutorialPersistent progress)
    {
        progress.InitialStage = InitialTutorialStage.Completed;
        progress.SpecialBombStage = SpecialBombTutorialStage.Completed;
        progress.PowerUpgradeStage = PowerUpgradeTutorialStage.Completed;
        progress.MapSelectTutorialCompleted = true;
        progress.RuneSelectTutorialCompleted = true;
        progress.BlastrixSelectTutorialCompleted = true;
        progress.OpenItemBoxTutorialCompleted.Value = true;
        progress.BombUpgradeTutorialCompleted.Value = true;
        progress.OutOfFuelTutorialCompleted = true;
        progress.BombToggleTutorialCompleted = true;
        progress.IsMissionOpenedShown.Value = true;
        progress.IsLeaderboardOpenedShown.Value = true;
        progress.IsForestDLCMapOpenedShown.Value = true;
        GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().IsAskedForReview = true;
        if (GlobalDataSets.TryGetDataSet<DS_BattlePassGlobalPersistent>(out var pass)) pass.IsBattlePassOpenedShown.Value = true;
        if (GlobalDataSets.TryGetDataSet<DS_IAPProgressiveRewardGlobalPersistent>(out var gifts))
            gifts.IsProgressiveRewardOpenedShown.Value = true;
        if (GlobalDataSets.TryGetDataSet<DS_SpinEventGlobalPersistent>(out var fair)) fair.SpinEventShown.Value = true;
    }
}
