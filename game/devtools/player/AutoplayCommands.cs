namespace Blastrix;

/// <summary>Lets the scripted player take over in a play script. Its timeline goes to the console.</summary>
static class AutoplayCommands
{
    static ScriptedPlayer? player;

    static AutoplayCommands() => Statics.OnReset(() => player = null);

    /// <summary>Plays on until that minute of the player's own clock, and then until the button, if one is named, is within reach.</summary>
    [PlayCommand("autoplay")]
    static bool Autoplay(float minute, string? button = null)
    {
        if (player is null)
        {
            player = new();
            player.Timeline.Written += Console.WriteLine;
        }
        if (player.Timeline.Seconds >= minute * 60 && (button is null || player.Hands.CanPush(button))) return true;
        player.Tick();
        return false;
    }
}
