namespace Blastrix.Tests;

public class AttributeTextTests
{
    [Theory]
    [InlineData(12.04f, "12")]
    [InlineData(12.5f, "12.5")]
    [InlineData(99.96f, "100")]
    [InlineData(150.6f, "151")]
    [InlineData(-3, "-3")]
    public void Values_have_one_decimal_at_most(float value, string text) => Assert.Equal(text, AttributeText.Format(value));
}
