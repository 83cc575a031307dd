/*
 * Fills the panel once on entry, so the boost variable must be set before the state starts.
 */
namespace Blastrix;

/// <summary>Shows the picture and description of the boost in the panel's variable.</summary>
public class State_BoostObtainedPanel : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<BoostInstanceData> _boostInstance = new();
    [Authored] BoostSceneObjectMap[] _boostSceneObjectMaps = [];
    [Authored] Label _description;

    protected override void OnEnter()
    {
        base.OnEnter();
        var boost = _boostInstance.Value;
        _description.Text = boost.ObtainedPanelDescription;
        // Also switches off pictures of other boosts from an earlier entry. If no map has the key,
        // no picture is shown.
        foreach (var map in _boostSceneObjectMaps) map.SceneObject.SetActive(map.BoostKey.ID == boost.BoostKey.ID);
    }
}

public class BoostSceneObjectMap
{
    public GenericKey BoostKey;
    public SceneObject SceneObject;
}
