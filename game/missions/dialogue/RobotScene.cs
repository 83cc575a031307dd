namespace Blastrix;

/// <summary>
/// Something that the robot explains only once in a game, while the world stands still; see <see cref="DS_DialogueSystem.PlayScene"/>.
/// </summary>
public class RobotScene
{
    /// <summary>The game remembers by this name that the scene has been played.</summary>
    public required string Name { get; init; }
    public required BrixDialogue[] Lines { get; init; }
    /// <summary>What the camera shows. Without it, the camera stays with the unit.</summary>
    public Transform? Subject { get; init; }
    /// <summary>Brings the speaker in before the first line.</summary>
    public Func<IActor, Task>? Entrance { get; init; }
    /// <summary>Called when the player has read or skipped all lines.</summary>
    public Action<BrixDialogueRequest>? OnFinished { get; init; }

    static DS_TutorialPersistent Progress => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();

    public bool IsPlayed => Progress.DynamicTutorialsShown.Contains(Name);

    internal BrixDialogueRequest Request { get => field ??= new(Lines, OnFinished, null); private init; }

    internal void MarkPlayed()
    {
        if (IsPlayed) return;
        Progress.DynamicTutorialsShown.Add(Name);
        Progress.SaveData(null);
    }
}

/// <summary>
/// Plays the robot's scenes one by one. Each holds the unit, pauses the run, and moves the camera to what it is about. All of that is
/// undone when the lines have ended, and also if the player goes home, is wrecked or leaves the map.
/// </summary>
public class State_RobotScenes : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_DialogueSystem> _dialogueSystem = DSGetter<DS_DialogueSystem>.SingleGlobal();
    [Authored] EventField<FollowTargetChangeArgs> _changeFollowTarget = new();
    [Authored] EventField<Transform> _endFollowing = new();
    [Authored] EventField _playerDied = new();
    /// <summary>Hides the HUD until the dialogue replaces it.</summary>
    [Authored] InGamePanelMinimizeRequester _hudHider;
    IActor? _unit;

    DS_DialogueSystem Dialogues => _dialogueSystem.Required;
    static DS_Tutorial Tutorials => DS_Tutorial.GlobalSingle;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_playerDied, _ => CutShort());
        BrixGameStateProvider.onPlayerReleasedChanged += OnPlayerReleasedChanged;
        UntilExit(() =>
        {
            BrixGameStateProvider.onPlayerReleasedChanged -= OnPlayerReleasedChanged;
            CutShort();
            StopAllRoutines();
        });
        StartRoutine(PlayAll());
    }

    void OnPlayerReleasedChanged(bool isReleased)
    {
        if (!isReleased) CutShort();
    }

    IEnumerator PlayAll()
    {
        while (true)
        {
            if (!BrixGameStateProvider.IsPlayerReleased) CutShort(); // none may wait for a later run
            while (Dialogues.Scenes.TryPeek(out var next) && next.Request.IsDialogueSequenceEnded) Dialogues.Scenes.Dequeue();
            if (Dialogues.Scenes.TryPeek(out var scene) && CanBegin(BRIXPlayerHelper_Blastrix.BlastrixActor)) yield return Play(scene);
            else yield return Wait.Frame;
        }
    }

    bool CanBegin([NotNullWhen(true)] IActor? unit) =>
        unit.IsAlive() && BrixGameStateProvider.IsPlayerReleased && !Clock.IsSuspended && Dialogues.ActiveDialogue is null
        && !Tutorials.AnyFocusedTutorial(TutorialRunStage.InGame) && unit.GetDataSet<DS_Blastrix>().Holders.Count == 0
        && unit.GetDataSet<IBlastrixAttributeProvider>().HealthAttribute is { Current: > 0 };

    IEnumerator Play(RobotScene scene)
    {
        scene.MarkPlayed();
        try
        {
            Begin(scene);
            if (scene.Entrance?.Invoke(_unit!) is { } entrance)
                while (!entrance.IsCompleted && !scene.Request.IsDialogueSequenceEnded) yield return Wait.Frame;
            if (scene.Subject.IsAlive()) _changeFollowTarget.Raise(Actor, new(scene.Subject, 0, 0));
            if (!scene.Request.IsDialogueSequenceEnded) Dialogues.RequestDialogue(scene.Request);
            while (!scene.Request.IsDialogueSequenceEnded) yield return Wait.Frame;
        }
        finally { End(); }
    }

    void Begin(RobotScene scene)
    {
        _unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        _unit.Hold(Actor, scene.Name);
        Dialogues.PlayedScene = scene;
        Tutorials.AddTutorial(scene.Name, TutorialRunStage.InGame, focusOnScreen: true);
        DS_PlayerNavigationAssistGlobal.GlobalSingle.AddNavigationDisableRequester(this);
        _hudHider.enabled = true;
    }

    void End()
    {
        if (Dialogues.PlayedScene is not { } scene) return;
        Dialogues.PlayedScene = null;
        if (Dialogues.ActiveDialogueRequest == scene.Request) Dialogues.CloseDialogue();
        scene.Request.IsDialogueSequenceEnded = true;
        if (scene.Subject.IsAlive()) _endFollowing.Raise(Actor, scene.Subject);
        GlobalDataSets.TryGetDataSet<DS_Tutorial>()?.RemoveTutorial(scene.Name);
        GlobalDataSets.TryGetDataSet<DS_PlayerNavigationAssistGlobal>()?.RemoveNavigationDisableRequester(this);
        _hudHider.OrNull()?.enabled = false;
        _unit?.LetGo(Actor, scene.Name);
        _unit = null;
    }

    /// <summary>The scenes that are still waiting belong to this run, too.</summary>
    void CutShort()
    {
        foreach (var scene in Dialogues.Scenes) scene.Request.IsDialogueSequenceEnded = true;
        End();
    }
}

/// <summary>Pauses the run while a scene is being played.</summary>
public class PausesRunInScene : PausesRun
{
    protected override bool IsOpen => GlobalDataSets.TryGetDataSet<DS_DialogueSystem>() is { PlayedScene: not null };
}
