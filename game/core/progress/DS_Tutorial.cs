namespace Blastrix;

/// <summary>
/// The running tutorials. Each registers by name and says whether it covers the screen, so that other features can delay their popups.
/// </summary>
public class DS_Tutorial : DataSet<DS_Tutorial>
{
    /// <summary>The player's first unit.</summary>
    public ItemKeyProvider? DefaultBlastrix;
    public ItemKeyProvider? FirstUnlockedSpecialBomb;

    public event Action<TutorialInfo>? onNewTutorialIntroduced;
    public event Action<TutorialInfo>? onTutorialFinished;
    public event Action<TutorialInfo>? onFocusedOnTutorialStarted;
    public event Action<TutorialInfo>? onFocusedOnTutorialEnded;

    /// <summary>The unit that a tutorial is asking the player to select.</summary>
    public ItemKeyProvider? SelectTutorialRequestedBlastrix { get; set; }
    public ItemKeyProvider? SelectTutorialRequestedRune { get; set; }
    /// <summary>Call it to start the sonar tutorial.</summary>
    public Action? SonarUsageTutorialRequested { get; set; }
    public Dictionary<string, TutorialInfo> RunningTutorials { get; } = [];

    /// <summary>Does nothing if the name is registered already.</summary>
    public void AddTutorial(string tutorialName, TutorialRunStage runStage, bool focusOnScreen)
    {
        var tutorial = new TutorialInfo { TutorialName = tutorialName, RunStage = runStage, FocusOnScreen = focusOnScreen };
        if (RunningTutorials.TryAdd(tutorialName, tutorial)) onNewTutorialIntroduced?.Invoke(tutorial);
    }

    public void RemoveTutorial(string tutorialName)
    {
        if (RunningTutorials.Remove(tutorialName, out var tutorial)) onTutorialFinished?.Invoke(tutorial);
    }

    public bool TryGetTutorial(string tutorialName, [NotNullWhen(true)] out TutorialInfo? tutorial) =>
        RunningTutorials.TryGetValue(tutorialName, out tutorial);

    public void NotifyTutorialFocusStarted(string tutorialName)
    {
        if (!TryGetTutorial(tutorialName, out var tutorial)) return;
        tutorial.FocusOnScreen = true;
        onFocusedOnTutorialStarted?.Invoke(tutorial);
    }

    public void NotifyTutorialFocusEnded(string tutorialName)
    {
        if (!TryGetTutorial(tutorialName, out var tutorial) || !tutorial.FocusOnScreen) return;
        tutorial.FocusOnScreen = false;
        onFocusedOnTutorialEnded?.Invoke(tutorial);
    }

    /// <summary>Clears the focus without raising an event.</summary>
    public void RemoveTutorialFocus(string tutorialName)
    {
        if (TryGetTutorial(tutorialName, out var tutorial)) tutorial.FocusOnScreen = false;
    }

    public IEnumerable<TutorialInfo> GetFocusTutorial() => RunningTutorials.Values.Where(tutorial => tutorial.FocusOnScreen);
    /// <summary>The stage must match exactly.</summary>
    public IEnumerable<TutorialInfo> GetFocusTutorial(TutorialRunStage stage) =>
        GetFocusTutorial().Where(tutorial => tutorial.RunStage == stage);
    /// <summary>The stage must match exactly.</summary>
    public IEnumerable<TutorialInfo> GetTutorialsOfStage(TutorialRunStage stage) =>
        RunningTutorials.Values.Where(tutorial => tutorial.RunStage == stage);

    /// <summary>Tutorials of <see cref="TutorialRunStage.Both"/> count for either stage.</summary>
    public bool AnyFocusedTutorial(TutorialRunStage stage, params string[]? excludeTutorialName)
    {
        foreach (var (name, tutorial) in RunningTutorials)
        {
            if (!tutorial.FocusOnScreen || excludeTutorialName?.Contains(name) is true) continue;
            if (tutorial.RunStage == stage || tutorial.RunStage == TutorialRunStage.Both) return true;
        }
        return false;
    }
}

public enum TutorialRunStage { InGame = 0, Menu = 1, Both = 2 }

public class TutorialInfo
{
    public string TutorialName = "";
    /// <summary>Whether the tutorial shows a focus overlay, or is about to.</summary>
    public bool FocusOnScreen;
    public TutorialRunStage RunStage;
}
