/*
 * On entering, activates the upgrade group at once and deactivates the other, either directly or,
 * while a map is loading, from a routine that waits for MapLoadingActive to clear.
 */
namespace Blastrix;

/// <summary>Shows one group fully and fades the other to its inactive look, after the loading screen has gone.</summary>
public class State_MapPercentageEffected : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BrixPercentageEffectedObjectsDataset> _coloredObjects = new();
    [Authored, Resolved] DSGetter<BrixPercentageEffectedObjectsDataset> _coloredObjectsUpgrade = new();
    [Authored, Resolved] DSGetter<DS_MapLogic> _mapLogic = DSGetter<DS_MapLogic>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        _coloredObjectsUpgrade.Required.Activate();
        if (_mapLogic.Required.MapLoadingActive) StartRoutine(FadeAfterLoading());
        else _coloredObjects.Required.DoDeActivate();
    }

    protected override void OnExit()
    {
        base.OnExit();
        // An exit during loading cancels the pending deactivation, so that group then stays
        // activated.
        StopAllRoutines();
    }

    IEnumerator FadeAfterLoading()
    {
        // Keeps the group active until one frame after the loading has ended.
        _coloredObjects.Required.Activate();
        while (_mapLogic.Required.MapLoadingActive) yield return null;
        yield return null;
        _coloredObjects.Required.DoDeActivate();
    }
}
