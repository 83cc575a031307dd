namespace Blastrix;

/// <summary>Presses the button that a lesson points at.</summary>
sealed class FollowTheHand : Skill
{
    public override bool IsDue => !Lessons.AreSkipped && FocusRequestProvider.FocusedButton is not null;

    public override Task Act() => Hands.Push(FocusRequestProvider.FocusedButton!);
}
