using Backend;

namespace Blastrix.Server;

/// <summary>Writes the leaderboards soon after midnight UTC, or as soon as there are players for them.</summary>
internal sealed class LeaderboardWriter(BackendStore store, ILogger<LeaderboardWriter> log) : BackgroundService
{
    private static readonly TimeSpan _pause = TimeSpan.FromMinutes(1);

    protected override async Task ExecuteAsync(CancellationToken stopping)
    {
        using var timer = new PeriodicTimer(_pause);
        do
        {
            try
            {
                await store.Leaderboards.WriteIfDue(DateTime.UtcNow);
            }
            catch (Exception error)
            {
                log.LogError(error, "The leaderboards could not be written");
            }
        }
        while (await timer.WaitForNextTickAsync(stopping));
    }
}
