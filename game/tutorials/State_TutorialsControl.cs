namespace Blastrix;

/// <summary>Runs the level's tutorials that the player has not completed yet.</summary>
public class State_TutorialsControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistentDataset = DSGetter<DS_TutorialPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_TutorialInGameReferences> _tutorialDataset = DSGetter<DS_TutorialInGameReferences>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        var (progress, tutorials) = (_tutorialPersistentDataset.Required, _tutorialDataset.Required);
        if (progress.InitialStage != InitialTutorialStage.Completed) Begin(tutorials.InitialTutorialActor);
        if (progress.SpecialBombStage != SpecialBombTutorialStage.Completed) Begin(tutorials.SpecialBombTutorialActor);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _tutorialDataset.Required.InitialTutorialActor.StopIfNot();
        _tutorialDataset.Required.SpecialBombTutorialActor.StopIfNot();
    }

    static void Begin(Actor tutorial)
    {
        tutorial.InitializeIfNot();
        tutorial.BeginIfNot();
    }
}
