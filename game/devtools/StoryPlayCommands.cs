namespace Blastrix;

static class StoryPlayCommands
{
    /// <summary>Waits for a dialogue and skips through it with the Enter key, or waits for a remark and its end.</summary>
    [PlayCommand("read")]
    static IEnumerator Read()
    {
        const int FramesPerPress = 20;
        while (DS_DialogueSystem.GlobalSingle is { ActiveDialogue: null, Remarks.Count: 0 }) yield return null;
        while (DS_DialogueSystem.GlobalSingle.Remarks.Count > 0) yield return null;
        for (var frame = 0; DS_DialogueSystem.GlobalSingle.ActiveDialogue is not null; frame++)
        {
            Devices.Set(Key.Enter, frame % FramesPerPress == 0);
            yield return null;
        }
        Devices.Set(Key.Enter, false);
    }
}
