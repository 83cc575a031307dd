using Engine;

namespace Blastrix;

public interface IPlayerDBService
{
    /// <summary>Gives an opponent without a name a random name and country. Other records are not changed.</summary>
    void RequestFillFakePlayerInfo(BlastrixPlayerInformation fakePlayerInfo);
    BlastrixPlayerInformation GetUserPlayer();
    bool TryGetPlayer(string playerID, [NotNullWhen(true)] out BlastrixPlayerInformation? playerInfo);
    /// <summary>Returns the skin that is the player's avatar. An invalid index is corrected in the record.</summary>
    ItemKeyProvider GetAvatarBlastrix(BlastrixPlayerInformation playerInfo);
}

/// <summary>
/// Fills the player database with the user and with generated opponents, whose avatars depend on the user's own. Uses cosmetic random
/// numbers, so that the ground does not change.
/// </summary>
public class APS_PlayerDB : ApplicationMonoService<IPlayerDBService>, IPlayerDBService
{
    public ItemRepresentationList CountryList;
    DS_PlayerDB _playerDB = null!;
    DS_FakePlayerDBPersistent _fakePlayerDBPersistent = null!;
    DS_PlayerDBPersistent _playerDBPersistent = null!;
    bool _shouldSaveFakeDB;

    protected override IPlayerDBService Service => this;

    public override void OnServiceBegin()
    {
        _playerDB = DS_PlayerDB.GlobalSingle;
        _fakePlayerDBPersistent = DS_FakePlayerDBPersistent.GlobalSingle;
        _playerDBPersistent = GlobalDataSets.GetDataSet<DS_PlayerDBPersistent>();
        Enter(GetUserPlayer());
        SetPlayerCountry();
        if (_fakePlayerDBPersistent.FakePlayerSampleCache.Count == _playerDB.GeneratedFakePlayerCount)
            foreach (var opponent in _fakePlayerDBPersistent.FakePlayerSampleCache) Enter(opponent);
        else GenerateFakePlayers();
        ValidatePlayerAvatars();
    }

    public override void OnServiceStop()
    {
        if (_shouldSaveFakeDB) _fakePlayerDBPersistent.SaveData(null);
    }

    public void RequestFillFakePlayerInfo(BlastrixPlayerInformation fakePlayerInfo)
    {
        if (fakePlayerInfo.Name.Length > 0 || fakePlayerInfo == GetUserPlayer()) return;
        fakePlayerInfo.Name = _playerDB.FakeNames[Chance.Cosmetic.Next(_playerDB.FakeNames.Length)];
        fakePlayerInfo.CountryKey = CountryList.Pairs[Chance.Cosmetic.Next(CountryList.Pairs.Count)].KeyProvider!.MinimizedKey;
        _shouldSaveFakeDB = true;
    }

    public BlastrixPlayerInformation GetUserPlayer() => _playerDBPersistent.PlayerInformation;

    public bool TryGetPlayer(string playerID, [NotNullWhen(true)] out BlastrixPlayerInformation? playerInfo)
    {
        if (!_playerDB.PlayerIDDictionary.TryGetValue(playerID, out playerInfo)) return false;
        RequestFillFakePlayerInfo(playerInfo);
        return true;
    }

    public ItemKeyProvider GetAvatarBlastrix(BlastrixPlayerInformation playerInfo)
    {
        var avatars = _playerDB.AvailableAvatarBlastrixItems;
        playerInfo.AvatarBlastrixIndex = Math.Clamp(playerInfo.AvatarBlastrixIndex, 0, avatars.Count - 1);
        return avatars[playerInfo.AvatarBlastrixIndex];
    }

    void Enter(BlastrixPlayerInformation player) => _playerDB.PlayerIDDictionary.Add(player.ID, player);

    void SetPlayerCountry()
    {
        var region = Device.Facts.Region;
        foreach (var country in CountryList.KeyDictionary.Values)
        {
            if (!country.GetDataSet<DS_CountryItem>().CountryID.Equals(region, StringComparison.OrdinalIgnoreCase)) continue;
            GetUserPlayer().CountryKey = country.MinimizedKey;
            return;
        }
    }

    void GenerateFakePlayers()
    {
        var opponents = _fakePlayerDBPersistent.FakePlayerSampleCache;
        opponents.Clear();
        var weights = GetAvatarBlastrixProbabilityMap();
        for (var i = 0; i < _playerDB.GeneratedFakePlayerCount; i++) opponents.Add(GenerateFake(i, weights));
        _fakePlayerDBPersistent.SaveData(null);
    }

    BlastrixPlayerInformation GenerateFake(int index, Dictionary<int, int> weights)
    {
        var opponent = new BlastrixPlayerInformation { ID = "F_" + index };
        AssignRandomAvatarBlastrixIndex(opponent, weights);
        Enter(opponent);
        return opponent;
    }

    // At each start, about half of the opponents select a new avatar, so that they keep up with the player.
    void ValidatePlayerAvatars()
    {
        var weights = GetAvatarBlastrixProbabilityMap();
        foreach (var opponent in _fakePlayerDBPersistent.FakePlayerSampleCache)
            if (Chance.Cosmetic.NextSingle() > 0.5f) AssignRandomAvatarBlastrixIndex(opponent, weights);
    }

    /// <summary>Returns the weight of each possible avatar. Those close to the player's own have the highest probability.</summary>
    Dictionary<int, int> GetAvatarBlastrixProbabilityMap()
    {
        var own = GetUserPlayer().AvatarBlastrixIndex;
        var weights = new Dictionary<int, int>();
        var end = Math.Min(_playerDB.AvailableAvatarBlastrixItems.Count, own + 4);
        for (var i = Math.Max(0, own - 2); i < end; i++) weights[i] = Math.Max(1, 5 - Math.Abs(own - i));
        return weights;
    }

    static void AssignRandomAvatarBlastrixIndex(BlastrixPlayerInformation player, Dictionary<int, int> weights)
    {
        var left = Chance.Cosmetic.Next(weights.Values.Sum());
        foreach (var (index, weight) in weights)
        {
            left -= weight;
            if (left >= 0) continue;
            player.AvatarBlastrixIndex = index;
            return;
        }
    }
}
