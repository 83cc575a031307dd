namespace Blastrix;

/// <summary>
/// At the start of a run with more Power than in the last one, the robot has a tip or a story about the ground that can now be reached.
/// During longer play with the same Power, it makes other remarks from time to time.
/// </summary>
public class RobotRemarks : Actor
{
    /// <summary>
    /// Slightly longer than the delay of the hint about the fire modes, which pauses the clock. So the robot speaks after the hint.
    /// </summary>
    const float Delay = 2;
    /// <summary>In real seconds, after the last remark.</summary>
    const float Silence = 140;
    /// <summary>
    /// In real seconds, after the start of the game. Shorter, so that returning players do not have to wait the full time.
    /// </summary>
    const float FirstSilence = 20;

    /// <summary>Sorted by Power. If several are due, only the last one is made.</summary>
    [Authored] Remark[] _remarks = [];
    /// <summary>Sorted by the minimum Power. Each is made once, in this order.</summary>
    [Authored] Remark[] _asides = [];
    [Authored] RobotRadio _radio = new();
    float _lastRemark;

    static DS_DialogueSystem Dialogues => DS_DialogueSystem.GlobalSingle;

    static bool IsQuiet => BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive() && Dialogues is { ActiveDialogue: null, Remarks.Count: 0 }
        && BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset is { ExplosionBlockers.Count: 0 }
        && !DS_Tutorial.GlobalSingle.AnyFocusedTutorial(TutorialRunStage.InGame, nameof(RobotRemarks));

    protected override void OnBegin()
    {
        base.OnBegin();
        _lastRemark = Clock.RealNow - Silence + FirstSilence;
        if (!Lessons.AreSkipped) StartRoutine(WatchRuns());
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
    }

    IEnumerator WatchRuns()
    {
        while (true)
        {
            while (!BrixGameStateProvider.IsPlayerReleased) yield return Wait.Frame;
            yield return Wait.Seconds(Delay);
            if (BrixGameStateProvider.IsPlayerReleased && IsQuiet) MakeRemark();
            while (BrixGameStateProvider.IsPlayerReleased) yield return Wait.Frame;
        }
    }

    void MakeRemark()
    {
        var (progress, item) = (GlobalDataSets.GetDataSet<DS_TutorialPersistent>(), BRIXPlayerHelper_Upgrade.PowerKey);
        var (before, power) =
            (progress.RemarkedPower, item.GetDataSet<DS_NumericAttributeItem>().GetAttributeValue(item.GetCountInDefaultInventory()));
        if (power <= before)
        {
            if (Clock.RealNow > _lastRemark + Silence) MakeAside(progress, power);
            return;
        }
        progress.RemarkedPower = power;
        progress.SaveData(null);

        // An older save has no value, so it is unknown which Power is new.
        if (before > 0) Say(Array.FindLast(_remarks, remark => remark.Power > before && remark.Power <= power && !remark.IsOutdated));
    }

    void MakeAside(DS_TutorialPersistent progress, float power)
    {
        var due = Array.Find(_asides,
            aside => aside.Power > progress.AsidePower && aside.Power <= power && aside.Map == DS_MapLoad.GlobalSingle.ActiveMap);
        if (due is null) return;
        progress.AsidePower = due.Power;
        progress.SaveData(null);
        Say(due);
    }

    void Say(Remark? remark)
    {
        if (remark is null || remark.Map != DS_MapLoad.GlobalSingle.ActiveMap) return;
        _lastRemark = Clock.RealNow;
        Dialogues.MakeRemark(_radio.Relay([remark.Line]));
    }

    public class Remark
    {
        public float Power;
        /// <summary>If set, the remark is only made on this map.</summary>
        public ItemKeyProvider Map;
        /// <summary>The item that the remark is about, if any. If the player already has it, the remark is skipped.</summary>
        public ItemKeyProvider? Find;
        public BrixDialogue Line = new();

        internal bool IsOutdated => Find?.GetDataSet<DS_LockedItem>().IsUnlocked ?? false;
    }
}
