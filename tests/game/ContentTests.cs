using Engine;

namespace Blastrix.Tests;

public class ContentTests
{
    [Fact]
    public void Every_file_of_the_game_can_be_loaded()
    {
        using var game = new HeadlessHost();
        Content.Load(Folders.Content, System.Reflection.Assembly.Load("Norvane"), System.Reflection.Assembly.Load("Blastrix"));
    }
}
