namespace Blastrix;

/// <summary>The data of the button that opens that panel.</summary>
[Toolkit]
public class State_ControlTravelPanelButton : MonoStateComponent
{
    [Authored] protected DSGetter<DS_TerrainSectionsControl> _sectionsControl = new();
    [Authored] protected DSGetter<DS_InGamePanel> _inGamePanel = new();
    [Authored] protected DSGetter<DS_MapLoad> _mapLoad = DSGetter<DS_MapLoad>.SingleGlobal();
    [Authored] protected Button? _button;
    [Authored] protected GenericKey? _travelPanelKey;
}
