namespace Blastrix;

/// <summary>Shows a notice for as long as saving fails, and a dialog when something that was saved could not be restored.</summary>
public class SaveNotices : Component
{
    [Authored] SceneObject _failingNotice = null!;
    [Authored] SceneObject _lossDialog = null!;
    [Authored] Button _acceptLoss = null!;

    int toldLosses;

    protected override void WhenCreated() => _acceptLoss.Clicked += Accept;

    protected override void WhenTicked()
    {
        var store = SaveStore.Local;
        _failingNotice.SetActive(store.IsFailing);
        _lossDialog.SetActive(store.Losses.Count > toldLosses);
    }

    void Accept() => toldLosses = SaveStore.Local.Losses.Count;
}
