namespace Blastrix.Tests;

public class FairRulesTests
{
    [Theory]
    [InlineData(60.0, "2 days")] // halves go to the even number
    [InlineData(24.0, "24 hours")]
    [InlineData(0.66, "1 hours")]
    [InlineData(0.49, "29 minutes")]
    public void The_button_shows_how_long_the_fair_is_open(double hours, string text) =>
        Assert.Equal(text, State_SpinEventButton.InWords(TimeSpan.FromHours(hours)));
}
