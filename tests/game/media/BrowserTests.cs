using Engine;

namespace Blastrix.Tests;

public class BrowserTests : GameTest
{
    [Theory]
    [InlineData("https://example.org/chat", true)]
    [InlineData("http://example.org/chat", false)]
    [InlineData("file:///bin/sh", false)]
    [InlineData("/bin/sh", false)]
    public void Only_https_links_are_opened(string link, bool opens)
    {
        var opened = false;
        Browser.Launcher = _ => opened = true;
        Browser.Open(link);
        Assert.Equal(opens, opened);
        if (!opens) ExpectError("only https");
    }
}
