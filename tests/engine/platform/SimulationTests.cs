/*
 * Tests that a headless run is repeatable: two hosts in turn must give the same random number and
 * date, and each must delete its temporary save folder.
 */
namespace Engine.Tests;

public class SimulationTests
{
    [Fact]
    public void Two_hosts_roll_the_same_dice_on_the_same_date_and_leave_no_saves_behind()
    {
        Assert.Equal(Run(), Run());

        static (float, DateTime) Run()
        {
            var game = new HeadlessHost();
            var saves = Folders.Persistent;
            Assert.StartsWith(Path.GetTempPath(), saves);
            Preferences.Set("Played", 1);
            game.Seconds(2);
            // Both values are read before the host is disposed.
            var result = (Chance.Value, Clock.LocalTime);
            game.Dispose();
            Assert.False(Directory.Exists(saves));
            return result;
        }
    }
}
