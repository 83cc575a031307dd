namespace Blastrix;

/// <summary>Rebuilds layout groups, and once more a frame later, when their children have been added.</summary>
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
