using System.Globalization;

namespace Blastrix;

/// <summary>The visit to a pinball table: score, balls and prizes.</summary>
public class DS_PinballGlobal : DataSet<DS_PinballGlobal>
{
    public class PinballPrize
    {
        public double ScoreTarget;
        public ItemKeyProviderCountPack Prize = new();
        /// <summary>Whether it was claimed during this visit or an earlier one.</summary>
        [RunTime] public bool Claimed;
    }

    static readonly (double Size, string Suffix)[] _scoreUnits = [(1e12, "T"), (1e9, "B"), (1e6, "M"), (1e3, "K")];

    [Authored] Transform _kickStartPoint;
    [Authored] float _perCollisionScoreGain = 50;
    [Authored] int _startBallCount = 5;
    /// <summary>In ascending order of their targets.</summary>
    [Authored] List<PinballPrize> _prizes = [];

    /// <summary>Arguments: old score, new score.</summary>
    public event Action<double, double>? onTotalScoreChanged;
    public event Action<int>? onBallCountChanged;
    public event Action? onRestartRequest;

    /// <summary>The position at which a ball waits for its launch.</summary>
    public Transform KickStartPoint => _kickStartPoint;
    /// <summary>The points for each collision of the ball.</summary>
    public float PerCollisionScoreGain => _perCollisionScoreGain;
    public int StartBallCount => _startBallCount;

    /// <summary>Whether the table responds to the player.</summary>
    public bool CanInput { get; set; }

    public List<PinballPrize> Prizes { get => _prizes; set => _prizes = value; }

    /// <summary>The ID of the table that is being played, under which its prizes are saved.</summary>
    public string CurrentPinballId { get; set; } = "";

    /// <summary>The prizes that were won but not shown yet.</summary>
    public List<PinballPrize> LastClaimedPrizes { get; } = [];

    public double TotalScore
    {
        get;
        set
        {
            if (field == value) return;
            var old = field;
            field = value;
            onTotalScoreChanged?.Invoke(old, value);
        }
    }

    public int CurrentBallCount
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            onBallCountChanged?.Invoke(value);
        }
    }

    /// <summary>The number of prizes if all of them have been claimed.</summary>
    public int NextPrizeIndex => Prizes.FindIndex(prize => !prize.Claimed) is >= 0 and var index ? index : Prizes.Count;

    public void RequestRestart() => onRestartRequest?.Invoke();

    /// <summary>
    /// Gives the player all prizes whose targets have been reached, but none that was won on an earlier visit. Returns the index of the
    /// last prize that is new in this visit, or -1.
    /// </summary>
    public int TryClaimPrizes()
    {
        var progress = DS_PinballPersistent.GlobalSingle;
        var wonBefore = progress.GetCollectedPrizeIndex(CurrentPinballId);
        var last = -1;
        for (var i = 0; i < Prizes.Count; i++)
        {
            var prize = Prizes[i];
            if (prize.Claimed) continue;
            if (i > wonBefore)
            {
                if (TotalScore < prize.ScoreTarget) break;
                DefaultPlayerInventory.AddItem(prize.Prize.ItemKey, prize.Prize.Count, false);
                LastClaimedPrizes.Add(prize);
            }
            prize.Claimed = true;
            last = i;
        }
        // This saves the items too, because everything that changes in a frame is saved together.
        if (last >= 0) progress.SetClaimedPrize(CurrentPinballId, last);
        return last;
    }

    public bool HasCollectedAll() => DS_PinballPersistent.GlobalSingle.HasCollectedAll(CurrentPinballId, Prizes.Count);

    /// <summary>Returns the score as a share of the last prize's target, from 0 to 1.</summary>
    public float GetOverallProgress()
    {
        if (Prizes.Count == 0) return 0;
        var goal = Prizes[^1].ScoreTarget;
        return goal <= 0 ? 1 : (float)Math.Clamp(TotalScore / goal, 0, 1);
    }

    public static string FormatScore(double score)
    {
        if (score < 0) return "-" + FormatScore(-score);
        foreach (var (size, suffix) in _scoreUnits)
            if (score >= size) return (score / size).ToString("0.#", CultureInfo.InvariantCulture) + suffix;
        return $"{score:0}";
    }
}

public class MNF_Pinball : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_PinballGlobal> _pinball = new();

    public override void OnInstallManifestData(IActor? actor) => _pinball.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_pinball];
}

/// <summary>A table's own data, which is there before anyone plays on it.</summary>
public class DS_Pinball : DataSet<DS_Pinball>
{
    [Authored] Transform _kickStartPoint;

    public Transform KickStartPoint => _kickStartPoint;
}

public class MNF_PinballTable : TemplateSingleDataManifest<DS_Pinball>;
