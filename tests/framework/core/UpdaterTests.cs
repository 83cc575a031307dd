namespace Norvane.Tests;

public class UpdaterTests
{
    [Fact]
    public void A_tick_runs_over_the_list_as_it_was_and_survives_errors()
    {
        using var game = new HeadlessHost();
        Log.ToConsole = false;
        List<string> trace = [];
        Action removed = () => trace.Add("removed"), added = () => trace.Add("added");
        StaticUpdater.onUpdate += () => throw new InvalidOperationException("broken");
        StaticUpdater.onUpdate += () =>
        {
            trace.Add("first");
            StaticUpdater.onUpdate -= removed;
            StaticUpdater.onUpdate += added;
        };
        StaticUpdater.onUpdate += removed;
        game.Frames();
        Assert.Equal(["first", "removed"], trace);

        trace.Clear();
        game.Frames();
        Assert.Equal(["first", "added"], trace);
    }

    [Fact]
    public void A_callback_added_twice_is_removed_once_from_the_end()
    {
        var list = new CallbackList();
        List<int> trace = [];
        Action one = () => trace.Add(1), two = () => trace.Add(2);
        list.Add(one);
        list.Add(two);
        list.Add(one);
        list.Remove(one);
        list.Invoke();
        Assert.Equal([1, 2], trace);
        list.Remove(one);
        list.Remove(one);
        for (var i = 0; i < 40; i++) list.Add(two);
        list.Invoke();
        Assert.Equal((41, 43), (list.Count, trace.Count));
    }

    [Fact]
    public void Pause_and_quit_reach_every_listener_once()
    {
        using var game = new HeadlessHost();
        Log.ToConsole = false;
        StaticUpdater.CreateIfNotExists();
        var pauses = 0;
        var quits = 0;
        StaticUpdater.onApplicationPause += () => throw new InvalidOperationException("broken");
        StaticUpdater.onApplicationPause += () => pauses++;
        StaticUpdater.onApplicationQuit += () => quits++;
        game.Frames();
        game.SetFocus(false);
        game.SetMinimised(true);
        game.SetFocus(true);
        game.SetMinimised(false);
        Assert.Equal(1, pauses);
        game.Quit();
        Assert.Equal((2, 1), (pauses, quits));
        Assert.Null(StaticUpdater.instance);
    }
}
