/*
 * Sets an object active only at the Completed stage of the tutorial. It listens for stage changes
 * while enabled, and reads the stage on enabling because changes made while it was disabled did
 * not reach it.
 */
namespace Blastrix;

/// <summary>Shows an object when the player has completed the first tutorial.</summary>
public class ShownAfterFirstLessons : Component
{
    [Authored] SceneObject _shown;
    DS_TutorialPersistent? _tutorial;

    protected override void WhenEnabled()
    {
        _tutorial = GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
        _tutorial.onInitialStageChanged += OnStageChanged;
        Show(_tutorial.InitialStage);
    }

    protected override void WhenDisabled() => _tutorial?.onInitialStageChanged -= OnStageChanged;

    void OnStageChanged(InitialTutorialStage old, InitialTutorialStage stage) => Show(stage);
    void Show(InitialTutorialStage stage) => _shown.SetActive(stage == InitialTutorialStage.Completed);
}
