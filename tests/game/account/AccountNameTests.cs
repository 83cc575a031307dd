using Engine;

namespace Blastrix.Tests;

/// <summary>The player's name must always match the display name of the account.</summary>
public class AccountNameTests : GameStart
{
    static DS_PlayerDBPersistent Player => GlobalDataSets.GetDataSet<DS_PlayerDBPersistent>();
    static IAuthenticationService Login => GlobalServices.GetService<IAuthenticationService>();
    int NamesSent => backend.Calls.Count(call => call.StartsWith("SetDisplayName", StringComparison.Ordinal));

    void StartAndSignIn()
    {
        Start();
        Assert.True(game.Until(() => GlobalServices.TryGetService<IAuthenticationService>(out var login) && login.IsSignedIn, 20));
        game.Seconds(0.5f);
    }

    [Fact]
    public void A_new_name_is_sent_once_even_if_the_player_quits_first()
    {
        StartAndSignIn();
        Assert.StartsWith("Player_", Player.PlayerName.Value);
        Assert.False(Player.IsPlayerNameSet.Value);
        Assert.Equal(Player.PlayerName.Value, Login.UserName);

        var sent = NamesSent;
        Player.PlayerName.Value = "Rover";
        game.Seconds(3);
        Player.PlayerName.Value = "Rover7";
        game.Seconds(4);
        Assert.Equal(sent, NamesSent);
        game.Seconds(2);
        Assert.Equal((sent + 1, "Rover7"), (NamesSent, Login.UserName));

        Player.PlayerName.Value = "Somebody";
        game.Seconds(1);
        Player.PlayerName.Value = "Rover7"; // the player has changed his mind
        game.Seconds(6);
        Assert.Equal((sent + 1, "Rover7"), (NamesSent, Login.UserName));

        backend.SignOut();
        Player.PlayerName.Value = "Nobody";
        Login.SignIn(LoginServiceType.Anonymous);
        game.Seconds(6);
        Assert.Equal(("Rover7", "Rover7"), (Player.PlayerName.Value, Login.UserName)); // after a sign-in, the account's name wins

        Player.PlayerName.Value = "Somebody";
        Quit();
        StartAndSignIn();
        Assert.Equal(("Somebody", "Somebody"), (Player.PlayerName.Value, Login.UserName));
    }

    [Fact]
    public void A_new_account_gets_a_name_even_from_a_nameless_player()
    {
        backend.Delay = 2;
        Start();
        Until("ApplicationPrepared");
        Assert.False(Login.IsSignedIn);
        Player.PlayerName.Value = "";
        Assert.True(game.Until(() => Login.UserName is { Length: > 0 }, 20));
        Assert.Contains(Login.UserName, DS_PlayerDB.GlobalSingle.FakeNames);
        Assert.Equal(Login.UserName, Player.PlayerInformation.Name);
    }
}
