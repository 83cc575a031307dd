namespace Blastrix;

/// <summary>Reads any panel that opens, and presses its main button.</summary>
sealed class AnswerPanels : Skill
{
    const float TimeToRead = 1;

    /// <summary>None of them costs anything.</summary>
    static readonly string[] _answers = ["AcceptAll", "SavePreferences", "OpenBox", "NextItem", "Discard", "Collect", "Great", "Continue",
        "Okay", "Next", "StepIn", "Rescue", "NextLine", "NoThanks", "ReviewQuestion/No"];

    public override bool IsDue => _answers.Any(Hands.CanPush);

    public override async Task Act()
    {
        var answer = _answers.First(Hands.CanPush);
        Hands.Steer(Vector2.Zero);
        await Hands.Wait(TimeToRead);
        await Hands.Push(answer, patience: 0);
    }
}
