namespace Blastrix;

public interface ICollectChallengeBotProvider
{
    /// <summary>Selects random opponents, the strongest first.</summary>
    List<CollectChallengeBotData> GenerateBots(int botCount);
    /// <summary>Replaces all opponents if one of them is unknown, for example after the opponents have been generated again.</summary>
    void ValidateBots(List<CollectChallengeBotData> bots);
}

/// <summary>Takes the opponents of a challenge from the generated players.</summary>
public class APS_CollectChallengeBotProvider : ApplicationMonoService<ICollectChallengeBotProvider>, ICollectChallengeBotProvider
{
    const int MinPower = 50;

    DS_PlayerDB _playerDB = null!;
    DS_FakePlayerDBPersistent _fakePlayerDB = null!;

    protected override ICollectChallengeBotProvider Service => this;
    List<BlastrixPlayerInformation> Players => _fakePlayerDB.FakePlayerSampleCache;

    public override void OnServiceBegin()
    {
        _playerDB = DS_PlayerDB.GlobalSingle;
        _fakePlayerDB = DS_FakePlayerDBPersistent.GlobalSingle;
    }

    public override void OnServiceStop() { }

    public List<CollectChallengeBotData> GenerateBots(int botCount)
    {
        var players = Players.ToArray();
        Chance.Cosmetic.Shuffle(players);
        var step = (100f - MinPower) / botCount;
        var bots = new List<CollectChallengeBotData>();
        // Different players can have the same name.
        foreach (var (i, player) in players.Select(Fill).DistinctBy(player => player.Name).Take(botCount).Index())
            bots.Add(new() { ID = player.ID, Power = MinPower + (step * (i + Chance.Cosmetic.NextSingle())).RoundToInt() });
        bots.Reverse();
        return bots;
    }

    public void ValidateBots(List<CollectChallengeBotData> bots)
    {
        if (bots.Find(bot => !_playerDB.PlayerIDDictionary.ContainsKey(bot.ID)) is not { } unknown || Players.Count == 0) return;
        Log.Error("Invalid bot id: " + unknown.ID);
        // Spread over all players, so that they are different.
        foreach (var (i, bot) in bots.Index())
        {
            var player = Players[((Players.Count - 1f) * i / Math.Max(1, bots.Count - 1)).RoundToInt()];
            bot.ID = Fill(player).ID;
        }
    }

    static BlastrixPlayerInformation Fill(BlastrixPlayerInformation player)
    {
        GlobalServices.GetService<IPlayerDBService>().RequestFillFakePlayerInfo(player);
        return player;
    }
}
