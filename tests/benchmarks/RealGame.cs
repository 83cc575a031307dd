using Blastrix;
using Engine;
using Norvane;

namespace Benchmarks;

/// <summary>Starts the game with all its content, without a window.</summary>
static class RealGame
{
    public static HeadlessHost InFirstRun() => Start("push AcceptAll\nstate Release\nnolevels\nwait 1");

    /// <summary>Starts like the program, which builds blueprints on demand and behind the loading screens.</summary>
    public static HeadlessHost Start(string commands)
    {
        var game = new HeadlessHost();
        Log.ToConsole = false;
        Content.Read(ContentFile.AllIn(Folders.Content), typeof(DataSet).Assembly, typeof(BombShow).Assembly);
        Content.Begin();
        EventJournal.Install();
        Scenes.Load("Preload");
        game.Play(commands);
        Content.PrepareCloning().Wait();
        return game;
    }

    public static void Play(this HeadlessHost game, string commands) => Play(commands, () => game.Frames());

    public static void Play(string commands, Action runFrame)
    {
        var script = PlayScript.Parse(commands);
        script.Start();
        while (!script.IsOver) runFrame();
        if (script.HasFailed)
            throw new InvalidOperationException($"The script failed: {commands}\n{Log.Recent.LastOrDefault(entry => entry.IsError).Text}");
    }
}
