namespace Blastrix;

/// <summary>Restarts layout groups and lays them out again a frame later, when their children have arrived.</summary>
public class State_MarkLayoutsForRebuild : MonoStateComponent
{
    [Authored] LayoutGroup[] _layoutsToRebuild = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Rebuild());
        UntilExit(StopAllRoutines);
    }

    IEnumerator Rebuild()
    {
        foreach (var layout in _layoutsToRebuild)
        {
            layout.enabled = false;
            layout.enabled = true;
        }
        yield return Wait.Frame;
        foreach (var layout in _layoutsToRebuild) Layouts.Rebuild((RectTransform)layout.transform);
    }
}
