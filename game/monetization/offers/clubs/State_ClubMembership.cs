namespace Blastrix;

/// <summary>Displays the end of the paid period on the club's entry, and a button that turns the renewal off and on.</summary>
public class State_ClubMembership : MonoStateComponent
{
    [Authored] LocalStore _store;
    /// <summary>Opens the club's panel. Disabled for members.</summary>
    [Authored] Button _entry;
    [Authored] SceneObject _member;
    [Authored] Label _until;
    [Authored] Button _leaveButton;
    [Authored] Label _leaveText;
    ItemKeyProvider _club = null!;

    static IAPControlService Service => GlobalDataSets.GetDataSet<IAPControlService>();
    string ProductID => _club.GetDataSet<DS_IAPItem>().ProductID;

    protected override void OnEnter()
    {
        base.OnEnter();
        _club = Actor.GetVariable<ItemKeyProvider>().Value;
        Refresh();
        _leaveButton.Clicked += OnLeaveButton;
        Service.OnAnyPurchaseCompleted += OnPurchased;
        UntilExit(() =>
        {
            _leaveButton.Clicked -= OnLeaveButton;
            Service.OnAnyPurchaseCompleted -= OnPurchased;
        });
    }

    void OnPurchased(IAPCompleteArgs purchase) => Refresh();

    void OnLeaveButton()
    {
        _store.SetRenewing(ProductID, !_store.IsRenewing(ProductID));
        DS_GameCloudSyncPersistent.GlobalSingle.LastChange = Clock.UtcTime;
        Refresh();
    }

    void Refresh()
    {
        var isMember = Service.IsSubscriptionActive(_club.Key);
        _entry.enabled = !isMember;
        _entry.KeyCap?.sceneObject.SetActive(!isMember);
        _member.SetActive(isMember);
        _leaveButton.sceneObject.SetActive(isMember);
        if (!isMember) return;
        var isRenewing = _store.IsRenewing(ProductID);
        var end = Service.GetSubscriptionSave(_club.Key)!.SubscriptionEndDate.ToLocalTime().FormatDate();
        _until.Text = (isRenewing ? "until " : "ends ") + end;
        _leaveText.Text = isRenewing ? "Leave" : "Stay";
    }
}
