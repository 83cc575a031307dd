namespace Blastrix;

/// <summary>Some tutorials can come before the robot is rescued. Their lines then come by radio, from an unknown sender.</summary>
public class RobotRadio
{
    [Authored] LoadableReferenceHandlerSceneObject _portrait = new();
    /// <summary>Added before the other lines.</summary>
    [Authored] string _greeting = "";

    public static bool IsNeeded => MiniMapStory.IsRobotMissing;

    /// <summary>Returns the lines unchanged if the robot has been rescued.</summary>
    public BrixDialogue[] Relay(BrixDialogue[] lines) => IsNeeded
        ? [.. lines.Select((line, index) => new BrixDialogue
        {
            DialogueText = (index == 0 ? _greeting : "") + line.DialogueText, DialogueImage = _portrait
        })]
        : lines;
}
