namespace Benchmarks;

/// <summary>Fights with all bosses, played through the keys until they are defeated.</summary>
static class BossRows
{
    [Rows]
    static Reading Golem() => LongestFrame("the golem", "story 2\npower 330\nmap Dozidirer -9 -358\nwait 2\ndown D\nboss-health 1\nup D");

    [Rows]
    static Reading Razivod() => LongestFrame("Razivod",
        "story 4\npower 600\ncomplete FindWings\nmap FirstMap -3 -780\nuntil DialoguePanel\nwait 3\ntap Enter\nwait 3");

    static Reading LongestFrame(string boss, string approach)
    {
        using var game = RealGame.InFirstRun();
        game.Play(approach);
        var frames = new FrameLog(game);
        frames.Play("timeout 150\nboss-health 0.5\nfight-boss 0.25\nrepair\nfight-boss\nwait 3");
        return frames.Longest($"the longest frame of the fight with {boss}");
    }
}
