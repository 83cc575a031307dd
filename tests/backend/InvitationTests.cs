namespace Backend.Tests;

public class InvitationTests
{
    private const string _key = "9F3A77C19F3A77C19F3A77C19F3A77C1";

    [Theory]
    [InlineData($"rockclub.example:7443/{_key}/K7Q2XTD9BM4H", "rockclub.example", 7443)]
    [InlineData($" https://rockclub.example/{_key}/\nK7Q2XTD9BM4H ", "rockclub.example", 7443)]
    [InlineData($"[fd00::1]:80/{_key}/K7Q2XTD9BM4H", "[fd00::1]", 80)]
    [InlineData($"192.168.0.4:1/{_key}/K7Q2XTD9BM4H", "192.168.0.4", 1)]
    public void A_pasted_invitation_names_server_key_and_code(string line, string host, int port)
    {
        Assert.True(Invitation.TryParse(line, out var invitation));
        Assert.Equal(new Invitation(host, port, _key, "K7Q2XTD9BM4H"), invitation);
        Assert.Equal($"https://{host}:{port}/", new UriBuilder(invitation.Address).ToString());
        Assert.True(Invitation.TryParse(invitation.ToString(), out var again));
        Assert.Equal(invitation, again);
    }

    [Theory]
    [InlineData(null)]
    [InlineData("rockclub.example:7443")]
    [InlineData($"rockclub.example:7443/{_key}/")]
    [InlineData("rockclub.example:7443/9F3A/K7Q2XTD9BM4H")]
    [InlineData($"rockclub.example:x/{_key}/K7Q2XTD9BM4H")]
    [InlineData($"rock club?x:7443/{_key}/K7Q2XTD9BM4H")]
    public void A_text_that_is_no_invitation_is_refused(string? line) => Assert.False(Invitation.TryParse(line, out _));

    [Theory]
    [InlineData("rockclub.example", "rockclub.example", null)]
    [InlineData("rockclub.example:8443", "rockclub.example", 8443)]
    [InlineData("fd00::1", "[fd00::1]", null)]
    [InlineData("[fd00::1]:8443", "[fd00::1]", 8443)]
    public async Task The_host_sets_the_address_with_or_without_a_port(string address, string host, int? port)
    {
        await using var server = await TestServer.Start("--Address", address);
        var invitation = await server.Invite();
        Assert.Equal((host, port ?? new Uri(server.Url).Port), (invitation.Host, invitation.Port));
        Assert.True(Invitation.TryParse(invitation.ToString(), out var read));
        Assert.Equal(invitation, read);
    }
}
