namespace Blastrix;

/// <summary>A lesson can come before the robot is rescued. Its lines then arrive by radio, from a sender that the player cannot see.</summary>
public class RobotRadio
{
    [Authored] LoadableReferenceHandlerSceneObject _portrait = new();
    /// <summary>Said first.</summary>
    [Authored] string _greeting = "";

    public static bool IsNeeded => MiniMapStory.IsRobotMissing;

    /// <summary>Returns the lines unchanged once the robot is free.</summary>
    public BrixDialogue[] Relay(BrixDialogue[] lines) => IsNeeded
        ? [.. lines.Select((line, index) => new BrixDialogue { DialogueText = (index == 0 ? _greeting : "") + line.DialogueText, DialogueImage = _portrait })]
        : lines;
}
