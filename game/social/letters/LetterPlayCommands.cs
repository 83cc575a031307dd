namespace Blastrix;

static class LetterPlayCommands
{
    /// <summary>Sends one of the robot's letters, even if its condition is not met.</summary>
    [PlayCommand("letter")]
    static void Send(string id)
    {
        var letter = Assets.Find<RobotLetterList>("RobotLetters")!.Letters.First(letter => letter.ID == id);
        DS_Letters.GlobalSingle.Send(letter.ID, letter.Title, letter.Content, letter.Gifts);
    }
}
