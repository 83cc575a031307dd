using System.Data.Common;
using Backend;

namespace Blastrix.Server;

/// <summary>
/// Writes the leaderboards soon after midnight UTC, or as soon as there are players for them, and gives the space of deleted data back.
/// </summary>
internal sealed class Housekeeping(BackendStore store, ILogger<Housekeeping> log) : BackgroundService
{
    private static readonly TimeSpan _pause = TimeSpan.FromMinutes(1);

    public override async Task StartAsync(CancellationToken starting)
    {
        await Try(store.AllowShrinking, "The database will not shrink when players delete data");
        await base.StartAsync(starting);
    }

    protected override async Task ExecuteAsync(CancellationToken stopping)
    {
        using var timer = new PeriodicTimer(_pause);
        do
        {
            await Try(() => store.Leaderboards.WriteIfDue(DateTime.UtcNow), "The leaderboards could not be written");
            await Try(store.Shrink, "The space of deleted data could not be given back");
        }
        while (await timer.WaitForNextTickAsync(stopping));
    }

    private async Task Try(Func<Task> work, string problem)
    {
        try
        {
            await work();
        }
        catch (Exception error)
        {
            log.LogError(error, "{Problem}", problem);
        }
    }
}
