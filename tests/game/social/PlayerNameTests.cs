namespace Blastrix.Tests;

public class PlayerNameTests
{
    [Theory]
    [InlineData("  Ann  ", "Ann")]
    [InlineData("abcdefghijklmnopqrst!!!", "abcdefghijklmnopqrst")]
    [InlineData("abcdefghijklmnopqr!!!stu", "abcdefghijklmnopqr")] // shortened before the characters go
    [InlineData("a!b", "ab")]
    [InlineData("a ! b", "a  b")]
    [InlineData("a   b", "a  b")]
    [InlineData("<size=900>A\n\tB", "size900AB")]
    [InlineData("!?", "?")]
    [InlineData("!!", "")]
    [InlineData("", "")]
    [InlineData(null, "")]
    [InlineData("x👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷👷", "x👷👷👷👷👷👷👷👷👷")] // never half an emoji
    public void A_name_is_cleaned(string? typed, string expected) =>
        Assert.Equal(expected, BlastrixPlayerInformation.ValidatePlayerName(typed));
}
