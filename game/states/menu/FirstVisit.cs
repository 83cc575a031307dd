namespace Blastrix;

/// <summary>The features that the player has opened from the base.</summary>
public class DS_FirstVisits : DataSet
{
    public List<string> Visited = [];
    /// <summary>Whether the player has seen the base before. What was already there then is not new.</summary>
    public bool HasSeenBase;
    /// <summary>Whether the base reveals its features one by one. False in saves that began with all of them.</summary>
    public bool AreFeaturesHeldBack;
    /// <summary>The announcements that have revealed a feature.</summary>
    public List<string> Revealed = [];
}

public class MNF_FirstVisits : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_FirstVisits> _firstVisits = new();

    public override void OnInstallManifestData(IActor? actor) => _firstVisits.InstallField(actor);
}

/// <summary>
/// Marks a button at the base as new until its first click, unless it has a more important mark. In an <see cref="EdgeColumn"/>, the button
/// is only shown once it was announced.
/// </summary>
public class FirstVisit : Component, IHeldBack
{
    const float PopSeconds = 0.4f;

    /// <summary>Saved when the feature was visited.</summary>
    [Authored] string _feature = "";
    /// <summary>The ID of the popup that announces the feature, if it has one.</summary>
    [Authored] string _popup = "";
    [Authored] SceneObject _ribbon, _ready;
    Button _button = null!;
    EdgeColumnEntry? _entry;
    bool _isNew;

    public string Announcement => _popup is "" ? _feature : _popup;
    public bool IsDue => _popup is "" && _entry!.HasPlace;

    protected override void WhenCreated() => _button = GetComponent<Button>()!;

    protected override void WhenEnabled()
    {
        var visits = GlobalDataSets.GetDataSet<DS_FirstVisits>();
        if (!visits.HasSeenBase && !visits.Visited.Contains(_feature)) visits.Visited.Add(_feature);
        _isNew = !visits.Visited.Contains(_feature);
        _button.Clicked += OnClicked;
        _entry = GetComponentInParent<EdgeColumnEntry>();
        _entry?.IsHeldBack = FeatureAnnouncement.HoldBack(this);
    }

    protected override void WhenDisabled()
    {
        _button.Clicked -= OnClicked;
        FeatureAnnouncement.Forget(this);
    }

    protected override void WhenLateTicked() => _ribbon.SetActive(_isNew && !_ready.ActiveSelf);

    public void Reveal()
    {
        _entry!.IsHeldBack = false;
        _entry.transform.LocalScale = Vector3.Zero;
        _entry.transform.ScaleTo(1, PopSeconds).Eased(Ease.OutBack);
    }

    void OnClicked()
    {
        if (!_isNew) return;
        _isNew = false;
        var visits = GlobalDataSets.GetDataSet<DS_FirstVisits>();
        visits.Visited.Add(_feature);
        visits.SaveData(null);
    }
}
