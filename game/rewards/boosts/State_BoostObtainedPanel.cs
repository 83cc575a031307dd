namespace Blastrix;

/// <summary>Shows the picture and description of the boost in the panel's variable.</summary>
public class State_BoostObtainedPanel : MonoStateComponent
{
    /// <summary>During a run, the panel closes automatically after this time.</summary>
    const float SecondsInRun = 3;

    [Authored, Resolved] DSVarGetter<BoostInstanceData> _boostInstance = new();
    [Authored] BoostSceneObjectMap[] _boostSceneObjectMaps = [];
    [Authored] Label _description;

    protected override void OnEnter()
    {
        base.OnEnter();
        var boost = _boostInstance.Value;
        _description.Text = boost.ObtainedPanelDescription;
        foreach (var map in _boostSceneObjectMaps) map.SceneObject.SetActive(map.BoostKey.ID == boost.BoostKey.ID);
        if (BrixGameStateProvider.IsPlayerReleased) StartRoutine(CloseByItself());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
    }

    IEnumerator CloseByItself()
    {
        yield return Wait.Seconds(SecondsInRun);
        ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
    }
}

public class BoostSceneObjectMap
{
    public GenericKey BoostKey;
    public SceneObject SceneObject;
}
