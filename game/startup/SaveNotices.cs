namespace Blastrix;

/// <summary>Shows a notice for as long as saving fails, and a dialog when something that was saved could not be restored.</summary>
public class SaveNotices : Component
{
    [Authored] SceneObject _failingNotice;
    [Authored] SceneObject _lossDialog;
    [Authored] Button _acceptLoss;

    int _toldLosses;

    protected override void WhenCreated() => _acceptLoss.Clicked += Accept;

    protected override void WhenTicked()
    {
        var store = SaveStore.Local;
        _failingNotice.SetActive(store.IsFailing);
        _lossDialog.SetActive(store.Losses.Count > _toldLosses);
    }

    void Accept() => _toldLosses = SaveStore.Local.Losses.Count;
}
