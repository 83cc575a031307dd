namespace Blastrix;

/// <summary>
/// Sends the robot's letters, each of which has a condition. Each time the player comes home, the first one whose condition is met is sent.
/// Letters about events from before this feature existed are skipped.
/// </summary>
public class SAB_RobotLetters : AmbrelApplicationBehaviour
{
    [Authored] RobotLetterList _letters;
    DS_Letters _mailbox = null!;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _mailbox = DS_Letters.GlobalSingle;
        BrixGameStateProvider.onGameStateChanged += OnGameStateChanged;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        BrixGameStateProvider.onGameStateChanged -= OnGameStateChanged;
    }

    void OnGameStateChanged(BlastrixGameState from, BlastrixGameState to)
    {
        if (from == BlastrixGameState.PreBase && to == BlastrixGameState.Base) SendNext();
    }

    void SendNext()
    {
        var due = _letters.Letters.Where(letter => !_mailbox.SentIDs.Contains(letter.ID) && letter.IsDue).ToList();
        if (!_mailbox.HasLookedBack)
        {
            _mailbox.HasLookedBack = true;
            foreach (var old in due.SkipLast(1)) _mailbox.SentIDs.Add(old.ID);
            due = [.. due.TakeLast(1)];
        }
        if (due is [var next, ..]) _mailbox.Send(next.ID, next.Title, next.Content, next.Gifts);
    }
}

public class RobotLetterList : DataAsset
{
    public RobotLetter[] Letters = [];
}

/// <summary>A letter from the robot.</summary>
public class RobotLetter
{
    /// <summary>Never change it, because saves contain the IDs of sent letters.</summary>
    public string ID = "";
    public string Title = "";
    public string Content = "";
    /// <summary>The letter is not sent before this mission is complete.</summary>
    public ItemKeyProvider? After;
    public IMission? When;
    /// <summary>Coins, as a share of an average haul at the player's level.</summary>
    public float Hauls;
    public ItemKeyProviderCountPack[] Items = [];

    public bool IsDue => (After is null || After.GetDataSet<DS_MissionItem>().IsCompleted) && (When is null || When.IsCompleted());

    public IEnumerable<(ItemKeyProvider, int)> Gifts
    {
        get
        {
            if (Hauls > 0) yield return (DS_BlastrixCurrencyProvider.CoinKey, CoinsFor(Hauls));
            foreach (var pack in Items) yield return (pack.ItemKey, pack.Count);
        }
    }

    static int CoinsFor(float hauls)
    {
        var coins = hauls * GlobalServices.GetService<IPlayerExpService>().GetPlayerLevelBasedCoinCount();
        return Math.Max(10, FloatValueRounder.RoundToValue(coins, coins < 1000 ? 10 : 100));
    }
}
