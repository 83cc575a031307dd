using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>
/// Verifies that sensible input leads from any situation to the base, and then into a run in which the unit can move and fire.
/// </summary>
sealed class WayOn(Action frame)
{
    const float Patience = 60, PatienceWithFirstLessons = 600, MinMove = 0.5f;

    /// <summary>The keys for tutorial hints and for closing a panel or ending a run, tried in turn.</summary>
    static readonly Key[] keysOut = [Key.Escape, Key.H, Key.Escape, Key.Enter];
    /// <summary>A run can start above a narrow hole that the player has dug.</summary>
    static readonly Vector2[] waysOutOfPit = [new(0, 1), new(1, 1), new(0, 1), new(-1, 1), new(1, -1), new(-1, -1)];

    readonly Hands hands = new();
    int tries;

    static DS_TutorialPersistent Progress => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
    static bool IsInFirstLessons => Progress.ShouldReleaseOnStart;
    /// <summary>
    /// At the base, Escape opens the settings if there is nothing to close. If that were repeated, the main button would always be covered.
    /// </summary>
    static bool EscapeCloses => Button.Enabled.Any(button => (button.Key == Key.Escape || button.OtherKey == Key.Escape)
        && button.name != "SettingsKey" && OnScreen.ObstacleToPressing(button.transform) is null);
    bool IsInMenu => PlayerStatus.IsAtBase && (hands.CanPush("Dig") || hands.CanPush("ReleaseButtons/ChooseBomb"));
    bool HasHud => PlayerStatus.IsInRun && Clock.Scale == 1 && hands.CanPush("GoHome") && hands.CanPush("BombButton");

    /// <summary>Throws a <see cref="TimeoutException"/> if the player is stuck.</summary>
    public void Find()
    {
        FindBase();
        Reach("a run with the HUD at full speed", () => HasHud, StartRun);

        var (start, used, hasMoved) = (PlayerStatus.Position, PlayerStatus.Unit.LastUsableItemUseTime, false);
        var sidewaysUntil = Clock.RealNow + Patience / 4;
        Reach("a unit that moves and bombs", () => hasMoved && PlayerStatus.Unit.LastUsableItemUseTime > used && HasHud, () =>
        {
            if (!HasHud) Answer(Key.Escape);
            hands.Steer(Clock.RealNow < sidewaysUntil ? new(tries++ / 4 % 2 == 0 ? 1 : -1, 0)
                : waysOutOfPit[tries++ / 3 % waysOutOfPit.Length]);
            Wait(0.5f);
            hasMoved |= Math.Abs(PlayerStatus.Position.X - start.X) > MinMove;
            Tap(Key.Space);
        });
        RandomInput.LetGo();
    }

    public void FindBase()
    {
        RandomInput.LetGo();
        if (IsInFirstLessons) FinishFirstLessons();
        Reach("the base", () => IsInMenu, Leave);
    }

    void FinishFirstLessons()
    {
        var player = new ScriptedPlayer();
        for (var end = Clock.RealNow + PatienceWithFirstLessons; IsInFirstLessons; frame())
        {
            if (Clock.RealNow > end) throw Stuck($"the end of the first lessons, at {Progress.InitialStage} with {PlayerStatus.Brief}");
            // The scripted player doesn't know these windows.
            if (hands.CanPush("BugReportWindow/Form/Close") || hands.CanPush("DebugPage(Clone)/Frame/Close")
                || hands.CanPush("JoinServerPanel/Close"))
                Tap(Key.Escape);
            player.Tick();
        }
        RandomInput.LetGo();
    }

    void Reach(string goal, Func<bool> isReached, Action step)
    {
        for (var end = Clock.RealNow + Patience; !isReached(); Wait(0.4f))
        {
            if (Clock.RealNow > end) throw Stuck(goal);
            step();
        }
    }

    void Leave()
    {
        // While the game is being saved, all keys are ignored. If they were tried then, the one that saves could always be next.
        if (!hands.ButtonsInReach.Any()) return;
        // The menu appears before its main button does. Until then, Enter would already start the next run.
        if (hands.CanPush("DigTab") && !EscapeCloses && FocusRequestProvider.FocusedButton is null) return;
        if (hands.CanPush("Guess/First")) Tap(Key.Digit1);
        else Answer(keysOut[tries++ % keysOut.Length]);
    }

    // If the free runs of a default bomb are used up, another one must be selected first.
    void StartRun() =>
        Answer(hands.CanPush("FairPanel/Dig") ? Key.D : IsInMenu ? Key.Space : hands.CanPush("DefaultBombSelector/Select") && tries++ % 2 == 0 ? Key.Digit1 : Key.Escape);

    /// <summary>
    /// Follows the tutorial's hand if its button is within reach. Otherwise presses the key, or Enter for a panel that Escape does not
    /// close.
    /// </summary>
    void Answer(Key key)
    {
        if (FocusRequestProvider.FocusedButton is { } button && OnScreen.ObstacleToPressing(button.transform) is null) Click(button);
        else Tap(key == Key.Escape && !EscapeCloses && !IsInMenu ? Key.Enter : key);
    }

    static void Click(Button button)
    {
        Devices.Move(OnScreen.CenterOf(button.transform));
        Devices.Set(MouseButton.Left, true);
        Devices.Set(MouseButton.Left, false);
    }

    static void Tap(Key key)
    {
        Devices.Set(key, true);
        Devices.Set(key, false);
    }

    void Wait(float seconds)
    {
        for (var end = Clock.RealNow + seconds; Clock.RealNow < end;) frame();
    }

    TimeoutException Stuck(string goal) =>
        new($"No way to {goal}. The state is {BrixGameStateProvider.GameState}, the time scale {Clock.Scale}, "
            + (PlayerStatus.HasUnit
                ? $"the unit at {PlayerStatus.Brief} with {PlayerStatus.Unit.ExplosionBlockers.Count} bomb blockers, " : "")
            + $"the hand on {FocusRequestProvider.FocusedButton?.sceneObject.Path ?? "nothing"}; within reach: {string.Join(", ", hands.ButtonsInReach)}. "
            + $"Above: {string.Join(", ", Button.Enabled.Select(button => OnScreen.ObstacleToPressing(button.transform)).OfType<string>().Distinct())}.");
}
