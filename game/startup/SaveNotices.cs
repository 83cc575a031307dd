namespace Blastrix;

/// <summary>
/// Shows a message while saving fails. Shows a dialog if a save could not be restored, if only some files of another save were copied into
/// the folder, or if the files did not match.
/// </summary>
public class SaveNotices : Component
{
    [Authored] SceneObject _failingNotice;
    [Authored] SceneObject _lossDialog;
    [Authored] Button _acceptLoss;
    [Authored] SceneObject _incompleteCopyDialog;
    [Authored] Button _acceptIncompleteCopy;
    [Authored] SceneObject _olderSaveDialog;
    [Authored] Button _acceptOlderSave;
    /// <summary>{0} is the folder to which files were moved.</summary>
    [Authored] Label[] _folderTexts = [];

    int _toldLosses;

    protected override void WhenCreated()
    {
        _acceptLoss.Clicked += () => _toldLosses = SaveStore.Local.Losses.Count;
        var store = SaveStore.Local;
        _incompleteCopyDialog.SetActive(store is { HasIncompleteCopy: true, HasGoneBack: false });
        _acceptIncompleteCopy.Clicked += () => _incompleteCopyDialog.SetActive(false);
        _olderSaveDialog.SetActive(store.HasGoneBack);
        foreach (var text in _folderTexts) text.Text = string.Format(text.Text, Path.GetFileName(store.FolderOfOthers));
        _acceptOlderSave.Clicked += () => _olderSaveDialog.SetActive(false);
    }

    protected override void WhenTicked()
    {
        var store = SaveStore.Local;
        _failingNotice.SetActive(store.IsFailing);
        _lossDialog.SetActive(store.Losses.Count > _toldLosses);
    }
}
