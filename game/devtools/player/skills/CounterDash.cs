namespace Blastrix;

/// <summary>Jumps when a charging enemy has slowed the game down to teach the counter.</summary>
class CounterDash : Skill
{
    public override bool IsDue =>
        PlayerStatus.IsInRun && Clock.Scale < 0.5f && Objects.FindAll<State_DashCounterPlayHandler>().Any(counter => counter.IsRunning);

    public override async Task Act()
    {
        await Hands.Tap(Key.Digit1);
        await Hands.Tap(Key.Space);
    }
}
