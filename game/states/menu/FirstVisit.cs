namespace Blastrix;

/// <summary>The features that the player has opened from the base.</summary>
public class DS_FirstVisits : DataSet
{
    public List<string> Visited = [];
    /// <summary>Whether the player has seen the base before. What was already there then is not new.</summary>
    public bool HasSeenBase;
}

public class MNF_FirstVisits : TemplateSingleDataManifest<DS_FirstVisits>;

/// <summary>Marks a button at the base as new until its first click, unless it has a more important mark.</summary>
public class FirstVisit : Component
{
    /// <summary>Saved when the feature was visited.</summary>
    [Authored] string _feature = "";
    [Authored] SceneObject _ribbon, _ready;
    Button _button = null!;
    bool _isNew;

    protected override void WhenCreated() => _button = GetComponent<Button>()!;

    protected override void WhenEnabled()
    {
        var visits = GlobalDataSets.GetDataSet<DS_FirstVisits>();
        var isThere = GetComponentInParent<EdgeColumnEntry>() is not { IsOpen: false };
        if (isThere && !visits.HasSeenBase && !visits.Visited.Contains(_feature)) visits.Visited.Add(_feature);
        _isNew = !visits.Visited.Contains(_feature);
        _button.Clicked += OnClicked;
    }

    protected override void WhenDisabled() => _button.Clicked -= OnClicked;

    protected override void WhenLateTicked() => _ribbon.SetActive(_isNew && !_ready.ActiveSelf);

    void OnClicked()
    {
        if (!_isNew) return;
        _isNew = false;
        var visits = GlobalDataSets.GetDataSet<DS_FirstVisits>();
        visits.Visited.Add(_feature);
        visits.SaveData(null);
    }
}

/// <summary>Remembers that the player has seen the base, when it is left.</summary>
public class FirstVisitsBegin : Component
{
    protected override void WhenDisabled() => GlobalDataSets.TryGetDataSet<DS_FirstVisits>()?.HasSeenBase = true;
}
