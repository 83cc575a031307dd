namespace Blastrix;

/// <summary>
/// Explains Power when the unit first reaches ground that is too hard, and gives the player coins for two upgrades. If that happens again
/// in one of the next runs, it adds more advice.
/// </summary>
public class Tutorial_PowerUpgrade_InGame : Actor
{
    public const int DigFastDetectionLevelCountThreshold = 3;
    const string PowerStep = "Power_Base", DigFastStep = "Power_DigFast";
    const float FarCameraSeconds = 3;
    const int GivenUpgrades = 2, MaxIcons = 20;

    [Authored] EventField<CameraChangeArgs> _cameraChangeEvent = new();
    [Authored] EventField _returnDefaultCameraEvent = new();
    [Authored] BrixDialogue[] _powerUpgradeNeededDialogues = [];
    [Authored] BrixDialogue[] _diggingFastUpgradeNeededDialogues = [];
    [Authored] RobotRadio _radio = new();
    [Authored] float _powerUpgradeDialogueTriggerDistance = 3;
    [Authored] GenericKey _farCameraKey;
    DS_Tutorial _tutorial = null!;
    bool _isCameraFar;

    public static DS_DialogueSystem DialogueSystem => DS_DialogueSystem.GlobalSingle;
    public static DS_TutorialPersistent TutorialPersistent => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
    public static int CurrentLevelCount => GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelCount;

    // Bombs are blocked during the story's cut-scenes, which have their own cameras and dialogues.
    bool IsAtHardGround => BrixGameStateProvider.IsPlayerReleased && TutorialPersistent.InitialStage == InitialTutorialStage.Completed
        && BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive()
        && BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset is { ExplosionBlockers.Count: 0 }
        && DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth is > 0 and var required
        && required - BRIXPlayerHelper_Blastrix.Depth <= _powerUpgradeDialogueTriggerDistance
        && !DS_MapLoad.GlobalSingle.ActiveMapItem!.EndsAt(required);

    protected override void OnBegin()
    {
        base.OnBegin();
        _tutorial = DS_Tutorial.GlobalSingle;
        if (!Lessons.AreSkipped) StartRoutine(Teach());
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        _isCameraFar = false;
        _tutorial.RemoveTutorial(PowerStep);
        _tutorial.RemoveTutorial(DigFastStep);
    }

    public static bool ShowDigFastTutorial() =>
        TutorialPersistent is { DigFastUpgradeTutorialCompleted.Value: false } progress
        && progress.PowerUpgradeTutorialFirstShownLevelCount is >= 0 and var firstRun
        && CurrentLevelCount - firstRun <= DigFastDetectionLevelCountThreshold;

    public static bool GetUpgradeCost(int upgradeCount, [NotNullWhen(true)] out UpgradeCostPack? costPack, out int totalCost)
    {
        (costPack, totalCost) = (null, 0);
        var power = DS_BlastrixAttributes.GlobalSingle.GetAttribute(BlastrixAttributeType.Power);
        if (power is null || !power.TryGetDataSet<UpgradeAbleItemDataset>(out var upgrades)) return false;
        if (upgrades.SingleUpgradeCostPackArray.FirstOrDefault() is not { RequiredItemKey: not null } pack) return false;

        var level = upgrades.GetUpgradeLevel(GlobalDataSets.GetDataSet<IInventory>());
        (costPack, totalCost) = (pack, Math.Max(Enumerable.Range(level, upgradeCount).Sum(from => pack.UpgradeCost(from, 1)), 0));
        return totalCost > 0;
    }

    IEnumerator Teach()
    {
        var progress = TutorialPersistent;
        if (!progress.PowerUpgradeUnlocked)
        {
            Log.Info("Power upgrade not unlocked yet. Starting to check for dialogue trigger.");
            yield return MonitorDepthAndTriggerDialogue(
                () => progress.PowerUpgradeUnlocked, PowerStep, _powerUpgradeNeededDialogues, OnPowerUpgradeDialogueEnded);
            while (BrixGameStateProvider.IsPlayerReleased) yield return Wait.Frame;
        }

        if (!ShowDigFastTutorial()) yield break;
        Log.Info("Dig fast upgrade tutorial not completed yet. Starting to check for dig fast dialogue trigger.");
        _tutorial.AddTutorial(DigFastStep, TutorialRunStage.InGame, focusOnScreen: false);
        while (CurrentLevelCount == progress.PowerUpgradeTutorialFirstShownLevelCount) yield return Wait.Frame;
        yield return MonitorDepthAndTriggerDialogue(
            () => !ShowDigFastTutorial(), DigFastStep, _diggingFastUpgradeNeededDialogues, OnDigFastDialogueEnded);
    }

    IEnumerator MonitorDepthAndTriggerDialogue(
        Func<bool> isCompleted, string tutorialKey, BrixDialogue[] dialogues, Action<BrixDialogueRequest> onDialogueEnded)
    {
        _tutorial.AddTutorial(tutorialKey, TutorialRunStage.InGame, focusOnScreen: false);
        var secondsLeft = FarCameraSeconds;
        while (!isCompleted())
        {
            SetCameraFar(IsAtHardGround);
            secondsLeft = _isCameraFar ? secondsLeft - Clock.Delta : FarCameraSeconds;
            if (secondsLeft <= 0)
            {
                secondsLeft = FarCameraSeconds;
                if (!_tutorial.AnyFocusedTutorial(TutorialRunStage.InGame, tutorialKey))
                    yield return Say(tutorialKey, dialogues, onDialogueEnded);
            }
            yield return Wait.Frame;
        }
        SetCameraFar(false);
        _tutorial.RemoveTutorial(tutorialKey);
    }

    // A dialogue that is interrupted by going home does not call back. Then the check starts again.
    IEnumerator Say(string tutorialKey, BrixDialogue[] dialogues, Action<BrixDialogueRequest> onEnded)
    {
        _tutorial.NotifyTutorialFocusStarted(tutorialKey);
        var request = DialogueSystem.RequestDialogue(_radio.Relay(dialogues), onEnded);
        while (!request.IsDialogueSequenceEnded) yield return Wait.Frame;
        _tutorial.NotifyTutorialFocusEnded(tutorialKey);
    }

    void SetCameraFar(bool isFar)
    {
        if (isFar == _isCameraFar) return;
        _isCameraFar = isFar;
        if (isFar) _cameraChangeEvent.Raise(this, new(_farCameraKey, 0, 0));
        else if (BrixGameStateProvider.IsPlayerReleased) _returnDefaultCameraEvent.Raise(this); // the way home has its own camera
    }

    void OnPowerUpgradeDialogueEnded(BrixDialogueRequest request)
    {
        DialogueSystem.CloseDialogue();
        GiveTwoPowerUpgradeCost();
        TutorialPersistent.PowerUpgradeTutorialFirstShownLevelCount = CurrentLevelCount;
        TutorialPersistent.PowerUpgradeStage = PowerUpgradeTutorialStage.WaitingForMenuTutorial;
        GlobalDataSets.GetDataSet<DS_BlastrixUpgradeLogic>().UpgradeNotificationAttributeList.Add(BRIXPlayerHelper_Upgrade.PowerKey);
    }

    void OnDigFastDialogueEnded(BrixDialogueRequest request)
    {
        DialogueSystem.CloseDialogue();
        TutorialPersistent.DigFastUpgradeTutorialCompleted.Value = true;
        TutorialPersistent.SaveData(null);
    }

    static void GiveTwoPowerUpgradeCost()
    {
        if (!GetUpgradeCost(GivenUpgrades, out var pack, out var cost)) return;
        GlobalDataSets.GetDataSet<IInventory>().AddItem(pack.RequiredItemKey, cost, saveImmediately: true);
        SpawnRewardFly(pack.RequiredItemKey, cost);
    }

    static void SpawnRewardFly(ItemKeyProvider item, int count)
    {
        if (!BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive()) return;
        var icons = Math.Clamp(count / 2, 1, MaxIcons);
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            ItemFlowArgs = new()
            {
                GivenItems = [new(item, count)], SpawnCountRange = new(icons, icons), SpawnPositionRandomnessForAxises = new(50)
            },
            MovementArgs = new()
            {
                SpawnTransform = BRIXPlayerHelper_Blastrix.MovementTransform,
                InitialDelay = 1,
                SplineType = CurveMotionSplineType.CurvedIfFlyingUpwardOtherwiseUShaped,
            },
        });
    }
}
