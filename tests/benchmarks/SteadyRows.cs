using System.Reflection;
using Engine;

namespace Benchmarks;

static class SteadyRows
{
    const string ToAndFro = "down D\nwait 0.6\nup D\nwait 0.4\ndown A\nwait 0.6\nup A\nwait 0.4\n";

    /// <summary>The real game in a small window, with every frame drawn. All measurements are between two autosaves.</summary>
    [Rows]
    static Reading[] Memory()
    {
        Engine.Tests.VirtualScreen.Require();
        var marks = new List<(long Bytes, int Frame)>(5);
        PlayScript.AddCommand("mark", _ => marks.Add((GC.GetAllocatedBytesForCurrentThread(), Clock.Frame)));
        var script = PlayScript.Parse($"push AcceptAll\nstate Release\nput 0 -30 3\nwait 4\ndraw on\n{ToAndFro}wait 2\nmark\nwait 2\nmark\n"
            + $"down A\nwait 3\nmark\nwait 2\nmark\nup A\n{ToAndFro}mark\nquit");
        using var window = new WindowHost("Steady", 640, 400, script);
        Content.Load(Folders.Content, Assembly.Load("Norvane"), Assembly.Load("Blastrix"));
        Blastrix.EventJournal.Install();
        Scenes.Load("Preload");
        window.Run();
        return
        [
            After(0, "memory allocated in a drawn frame of a run, at rest", 1000),
            After(2, "the same while the unit is steered against a wall", 1000),
            After(3, "the same while ore keeps coming into view", Reading.NoLimit),
        ];

        Reading After(int mark, string work, double limit) =>
            new(work, (marks[mark + 1].Bytes - marks[mark].Bytes) / (marks[mark + 1].Frame - marks[mark].Frame), limit, Unit.Bytes);
    }
}
