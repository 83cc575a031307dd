namespace Blastrix;

/// <summary>The two lists of the map panel and their cards.</summary>
public class DS_MapPanel : DataSet
{
    public RectTransform MapDisplayTransform_Regular;
    public RectTransform MapDisplayViewPort_Regular;
    public RectTransform MapDisplayTransform_DLC;
    public RectTransform MapDisplayViewPort_DLC;
    public int PaddingTop = 100, PaddingBottom = 100, ListSpawnPadding = 100;

    public List<IActor> RegularMapDisplays { get; } = [];
    public List<IActor> DLCMapDisplays { get; } = [];
    /// <summary>The map to which the next list scrolls, instead of the active one.</summary>
    public ItemKeyProvider? FocusRequestedMap { get; set; }

    public ItemKeyProvider? TakeFocus()
    {
        var map = FocusRequestedMap ?? DS_MapLoad.GlobalSingle.ActiveMap;
        FocusRequestedMap = null;
        return map;
    }
}

public class MNF_MapPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MapPanel> _mapPanel = new();

    public override void OnInstallManifestData(IActor? actor) => _mapPanel.InstallField(actor);
}

/// <summary>Opens the map panel at the map that another feature has requested.</summary>
public class State_MapPanelFocusHandler : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_MapPanel> _mapPanel = new();
    [Authored] EventField<ItemKeyProvider> _openMapPanelAndFocusOnMapEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_openMapPanelAndFocusOnMapEvent, OnFocusRequested);
    }

    void OnFocusRequested(EventArgs args, ItemKeyProvider map)
    {
        _mapPanel.Required.FocusRequestedMap = map;
        ToggleableRequestProvider.OpenToggleable(Actor.GetComponent<IIDDefiner>()!.ID);
    }
}
