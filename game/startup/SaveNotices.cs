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
    /// <summary>{0} is the folder to which files were moved.</summary>
    [Authored] Label _incompleteCopyText;

    int _toldLosses;

    protected override void WhenCreated()
    {
        _acceptLoss.Clicked += () => _toldLosses = SaveStore.Local.Losses.Count;
        var store = SaveStore.Local;
        _incompleteCopyDialog.SetActive(store.HasIncompleteCopy);
        _acceptIncompleteCopy.Clicked += () => _incompleteCopyDialog.SetActive(false);
        _incompleteCopyText.Text = string.Format(_incompleteCopyText.Text, Path.GetFileName(store.FolderOfOthers));
    }

    protected override void WhenTicked()
    {
        var store = SaveStore.Local;
        _failingNotice.SetActive(store.IsFailing);
        _lossDialog.SetActive(store.Losses.Count > _toldLosses);
    }
}
