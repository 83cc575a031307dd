namespace Engine;

/// <summary>Turns a play script into a part of the tour: its screenshots are numbered into a folder, and the layout is checked at each.</summary>
public static class Tour
{
    public static void Record(PlayScript script, string folder)
    {
        var count = 0;
        script.TakeScreenshot = name =>
        {
            Save(name);
            foreach (var fault in OnScreen.LayoutFaults()) Log.Error($"In the screenshot {name}: {fault}");
        };
        script.Ended += () =>
        {
            if (script.HasFailed) Save("FAILED");
        };

        void Save(string name) => Drawing.TakeScreenshot(Path.Combine(folder, $"{++count:00}-{Path.GetFileNameWithoutExtension(name)}.png"));
    }
}
