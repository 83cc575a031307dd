namespace Blastrix;

/// <summary>
/// Shows a message while saving fails. Shows a dialog if a save could not be restored, or if only some files of another save were copied
/// into the folder.
/// </summary>
public class SaveNotices : Component
{
    [Authored] SceneObject _failingNotice;
    [Authored] SceneObject _lossDialog;
    [Authored] Button _acceptLoss;
    [Authored] SceneObject _incompleteCopyDialog;
    [Authored] Button _acceptIncompleteCopy;

    int _toldLosses;

    protected override void WhenCreated()
    {
        _acceptLoss.Clicked += () => _toldLosses = SaveStore.Local.Losses.Count;
        _incompleteCopyDialog.SetActive(SaveStore.Local.HasIncompleteCopy);
        _acceptIncompleteCopy.Clicked += () => _incompleteCopyDialog.SetActive(false);
    }

    protected override void WhenTicked()
    {
        var store = SaveStore.Local;
        _failingNotice.SetActive(store.IsFailing);
        _lossDialog.SetActive(store.Losses.Count > _toldLosses);
    }
}
