namespace Blastrix;

static class DeveloperPlayCommands
{
    [PlayCommand("developer")]
    static void Open(string? page = null) => DebugPage.Open(page);
}
