namespace Blastrix;

/// <summary>Presses the button that a lesson points at, and closes the minimap if that was its button.</summary>
sealed class FollowTheHand : Skill
{
    const string CloseMiniMap = "CloseMap";
    const float TimeToLook = 3;

    public override bool IsDue => !Lessons.AreSkipped && (FocusRequestProvider.FocusedButton is not null || Hands.CanPush(CloseMiniMap));

    public override async Task Act()
    {
        if (FocusRequestProvider.FocusedButton is { } button) await Hands.Push(button);
        else if (!await Hands.WaitUntil(() => FocusRequestProvider.FocusedButton is not null, TimeToLook)) await Hands.Push(CloseMiniMap);
    }
}
