namespace Blastrix;

/// <summary>The parts of the panel that show a running challenge.</summary>
public class DS_CollectChallengeInProgressPanel : DataSet
{
    public SceneObject PlayerBlueprint;
    public Label ChallengeRemainingTime;
    public Transform PlayerContainer;
    [RunTime] public List<SceneObject> PlayerInstances = [];
}

public class MNF_CollectChallengeInProgressPanel : TemplateSingleDataManifest<DS_CollectChallengeInProgressPanel>;

/// <summary>Shows the remaining time, and updates the challenge every minute and at its end.</summary>
public class State_CollectChallengePanel_Timer : MonoStateComponent
{
    const int SecondsPerUpdate = 60;
    static readonly Wait _wait1Second = Wait.Seconds(1);

    [Authored, Resolved] DSGetter<DS_CollectChallengeInProgressPanel> _panel = new();
    [Authored] EventField _updateChallengeRequest = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(CountDown());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
    }

    IEnumerator CountDown()
    {
        for (var second = 0; DS_CollectChallengeGlobalPersistent.GlobalSingle.CurrentChallenge is { } challenge; second++)
        {
            var left = challenge.GetTimeLeft(Clock.LocalTime);
            _panel.Required.ChallengeRemainingTime.Text = Format(left);
            // The update at the end completes the challenge, and the panel shows the result.
            if (second % SecondsPerUpdate == 0 || left < TimeSpan.Zero) _updateChallengeRequest.Raise(Actor);
            yield return _wait1Second;
        }
    }

    public static string Format(TimeSpan left) => left switch
    {
        { Ticks: <= 0 } => "00m 00s",
        { TotalHours: < 1 } => $"{left.Minutes:D2}m {left.Seconds:D2}s",
        _ => left.FormatHours("{0}h {1:D2}m"),
    };
}

/// <summary>Shows a row for each player, in the order of the ranking.</summary>
public class State_CollectChallengePanel_SpawnPlayers : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_CollectChallengeInProgressPanel> _panel = new();
    [Authored] EventField _updateChallengeRequest = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        ShowRanking();
        // The challenge itself listens since the start of the game, so its ranking is up to date by now.
        RegisterToEventField(_updateChallengeRequest, _ => ShowRanking());
    }

    void ShowRanking()
    {
        var (panel, challenge) = (_panel.Required, DS_CollectChallengeGlobal.GlobalSingle);
        foreach (var (place, (player, score)) in challenge.ChallengePlayerScores.Index())
        {
            if (place == panel.PlayerInstances.Count) panel.PlayerInstances.Add(SpawnRow(panel));
            panel.PlayerInstances[place].GetComponent<ICollectChallengePlayerDisplay>()!
                .Configure(player, score, place, challenge.WinnerCount);
        }
    }

    SceneObject SpawnRow(DS_CollectChallengeInProgressPanel panel)
    {
        var row = GOPool!.Retrieve(panel.PlayerBlueprint, panel.PlayerContainer)!;
        row.transform.ResetLocalValues();
        return row;
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var row in _panel.Required.PlayerInstances) row.GetComponent<GOPoolMember>()!.ReturnToPool();
        _panel.Required.PlayerInstances.Clear();
    }
}

/// <summary>Shows the winners on a podium.</summary>
public class State_CollectChallengePanel_ConfigureWinnerDisplays : MonoStateComponent
{
    /// <summary>Each has an <see cref="ICollectChallengePlayerDisplay"/>.</summary>
    [Authored] SceneObject[] _winnerDisplays = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        var challenge = DS_CollectChallengeGlobal.GlobalSingle;
        foreach (var (place, (player, score)) in challenge.ChallengePlayerScores.Take(
            Math.Min(challenge.WinnerCount, _winnerDisplays.Length)).Index())
            _winnerDisplays[place].GetComponent<ICollectChallengePlayerDisplay>()!.Configure(player, score, place, challenge.WinnerCount);
    }
}

/// <summary>Removes the news marker at the base, because the user now sees the challenge.</summary>
[ListedAfter(typeof(SM_CollectChallengePanel))] // which updates the challenge
public class State_CollectChallengeClearInformNotifications : MonoStateComponent
{
    protected override void OnEnter()
    {
        base.OnEnter();
        var challenge = DS_CollectChallengeGlobalPersistent.GlobalSingle;
        if (challenge.CurrentChallenge is { IsCompleted: true }) challenge.ChallengeCompleteInformed = true;
        challenge.ChallengeStartInformed = true;
    }
}

/// <summary>Blurs the world behind the panel.</summary>
public class State_CollectChallengeMinePanelBlur : State_MenuBlurRequest;
