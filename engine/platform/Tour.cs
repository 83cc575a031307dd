namespace Engine;

/// <summary>
/// Runs a play script as part of the tour: saves its screenshots to a folder with numbered names, and checks the layout at each one.
/// </summary>
public static class Tour
{
    const float RealPatience = 60;

    public static void Record(PlayScript script, string folder)
    {
        script.RealPatience = RealPatience;
        var count = 0;
        script.FilmFolder = folder;
        script.TakeScreenshot = name =>
        {
            Save(name);
            foreach (var fault in OnScreen.LayoutFaults()) Log.Error($"In the screenshot {name}: {fault}");
        };
        script.Ended += () =>
        {
            if (script.HasFailed) Save("FAILED");
        };

        void Save(string name) =>
            Drawing.TakeScreenshot(Path.Combine(folder, $"{++count:00}-{Path.GetFileNameWithoutExtension(name)}.png"));
    }
}
