/*
 * Opens the debug page by command, after marking the debugger as validated.
 */
namespace Blastrix;

static class DeveloperPlayCommands
{
    [PlayCommand("developer")]
    static void Open(string? page = null)
    {
        GlobalServices.GetService<IBlastrixSettingsService>().IsDebuggerValidated = true;
        DebugPage.Open(page);
    }
}
