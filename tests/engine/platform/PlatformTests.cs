namespace Engine.Tests;

public class PlatformTests : IDisposable
{
    readonly HeadlessHost game = new();
    readonly string folder = Directory.CreateTempSubdirectory("blastrix").FullName;

    public PlatformTests() => Restart();
    public void Dispose()
    {
        game.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    void Restart()
    {
        Statics.Reset();
        Log.ToConsole = false;
        Folders.Persistent = folder;
    }

    [Fact]
    public void Preferences_outlast_the_program()
    {
        Preferences.Set("IsDeveloper", 1);
        Preferences.Set("Player", "Ümit \"the\" digger");
        Preferences.Set("Gone", 2);
        Preferences.Remove("Gone");
        Restart();
        Assert.Equal((1, "Ümit \"the\" digger"), (Preferences.GetNumber("IsDeveloper"), Preferences.GetText("Player")));
        Assert.True(Preferences.Has("Player") && !Preferences.Has("Gone"));
        Assert.Equal((7, "none"), (Preferences.GetNumber("Gone", 7), Preferences.GetText("IsDeveloper", "none")));
    }

    [Theory]
    [InlineData("{ \"IsDeveloper\": ")]
    [InlineData("[]")]
    [InlineData("")]
    public void Broken_preferences_begin_anew_and_are_kept_aside(string text)
    {
        File.WriteAllText(Path.Combine(folder, "preferences.json"), text);
        Assert.False(Preferences.Has("IsDeveloper"));
        Preferences.Set("IsDeveloper", 1);
        Restart();
        Assert.Equal(1, Preferences.GetNumber("IsDeveloper"));
        Assert.Equal(text, File.ReadAllText(Path.Combine(folder, "preferences.json.broken")));
    }

    [Fact]
    public void Device_facts_are_read_once_and_can_be_replaced()
    {
        var facts = Device.Facts;
        Assert.True(facts is { SystemMemory: > 0, ProcessorCount: > 0, Model.Length: > 0, OperatingSystem.Length: > 0, ApplicationVersion.Length: > 0, InstallationId.Length: 32 });
        Restart();
        Assert.Equal(facts.InstallationId, Device.Facts.InstallationId);

        Device.Facts = facts with { SystemMemory = 2000 };
        Assert.Equal(2000, Device.Facts.SystemMemory);
        Device.IsOffline = true;
        Assert.False(Device.IsReachable);
    }
}
