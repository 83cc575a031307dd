using Engine;

namespace Blastrix.Tests;

/// <summary>The player's own profile, and the player database with the generated opponents.</summary>
public class PlayerProfileTests : GameStart
{
    static DS_PlayerDBPersistent Own => GlobalDataSets.GetDataSet<DS_PlayerDBPersistent>();
    static IPlayerDBService Directory => GlobalServices.GetService<IPlayerDBService>();
    static List<BlastrixPlayerInformation> Opponents => DS_FakePlayerDBPersistent.GlobalSingle.FakePlayerSampleCache;

    [Fact]
    public void Profile_and_opponents_survive_a_restart()
    {
        Start();
        Until("ApplicationPrepared");
        Assert.StartsWith("Player_", Own.PlayerInformation.Name);
        Assert.Equal(100, Opponents.Count);
        Assert.All(Opponents, opponent => Assert.InRange(opponent.AvatarBlastrixIndex, 0, 3)); // close to the player's own, 0

        Assert.True(Directory.TryGetPlayer("F_7", out var rival));
        Assert.NotEmpty(rival.Name);
        Assert.Contains(rival.CountryKey, InventoryRepresentationKeeper.GlobalSingle.KnownItemMinimizedKeys.Keys);
        Assert.False(Directory.TryGetPlayer("F_100", out _));

        Own.PlayerName.Value = "Mica!";
        Assert.Equal(("Mica", "Mica!", true), (Own.PlayerInformation.Name, Own.PlayerName.Value, Own.IsPlayerNameSet.Value));
        Own.PlayerInformation.AvatarBlastrixIndex = 99;
        var avatars = DS_PlayerDB.GlobalSingle.AvailableAvatarBlastrixItems;
        Assert.Equal(avatars[^1], Directory.GetAvatarBlastrix(Own.PlayerInformation));
        Assert.Equal(avatars.Count - 1, Own.PlayerAvatarBlastrixIndex.Value);

        Quit();
        Start();
        Until("ApplicationPrepared");
        Assert.Equal(("Mica", avatars.Count - 1), (Own.PlayerInformation.Name, Own.PlayerInformation.AvatarBlastrixIndex));
        Assert.Equal((100, rival.Name), (Opponents.Count, Opponents[7].Name));
        Assert.Contains(Opponents, opponent => opponent.AvatarBlastrixIndex > 3); // some have followed the player

        // The player can have an empty name, and is not given an opponent's name either.
        Own.PlayerName.Value = "";
        Directory.RequestFillFakePlayerInfo(Own.PlayerInformation);
        Assert.Equal(("", "Nameless"), (Own.PlayerInformation.Name, Own.PlayerInformation.ShownName));
    }

    [Fact]
    public void A_download_reaches_the_profile()
    {
        Start();
        Until("ApplicationPrepared");
        Own.OnVariablesFetched(new()
        {
            ["PlayerName"] = "Opal", ["PlayerAvatarBlastrixIndex"] = 2L, ["SelectedBadgeId"] = "Gold", ["SelectedTitleIndex"] = 1L,
            ["CurrentTitleIndex"] = 3L,
        });
        var shown = Own.PlayerInformation;
        Assert.Equal(("Opal", 2, "Gold", 1, 3),
            (shown.Name, shown.AvatarBlastrixIndex, shown.SelectedBadgeId, shown.SelectedTitleIndex, shown.CurrentTitleIndex));
        Assert.DoesNotContain(Own.GetDirtySyncVariables(), variable => variable.Key is "PlayerName" or "PlayerAvatarBlastrixIndex");
    }

    [Fact]
    public void A_row_shows_one_player_after_another()
    {
        Start();
        var flag = Objects.Clone(Assets.Find<SceneObject>("PlayerFlag")!);
        var avatar = Objects.Clone(Assets.Find<SceneObject>("PlayerAvatarIcon")!);
        var (early, late) = (Player(0, "Country_Sweden"), Player(5, "Country_Japan"));
        Scenes.Keep(flag);
        Scenes.Keep(avatar);
        Show(early); // before the player database exists
        Until("ApplicationPrepared");
        game.Frames(3);
        Assert.Equal(("FlagSE", "IconRustySkin"), Shown());

        Show(null);
        Show(late);
        game.Frames(3);
        Assert.Equal(("FlagJP", "IconLavaSkin"), Shown());

        void Show(BlastrixPlayerInformation? player)
        {
            flag.GetComponent<PlayerCountryFlag>()!.SetPlayerInformation(player);
            avatar.GetComponent<PlayerAvatar>()!.SetPlayerInformation(player);
        }

        (string?, string?) Shown() =>
            (flag.GetComponent<Image>()!.Sprite?.name, avatar.transform.Children[0].GetComponent<Image>()!.Sprite?.name);
    }

    static BlastrixPlayerInformation Player(int avatar, string country) => new() { AvatarBlastrixIndex = avatar, CountryKey = country };
}
