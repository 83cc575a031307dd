namespace Blastrix;

/// <summary>Begins additional panels and adds them to a group while the state runs.</summary>
[Toolkit]
public class BeginAndLinkToggleAblesState : MonoStateComponent
{
    [Authored] List<ToggleableActor> _linked = [];
    [Authored, Resolved] DSGetter<ToggleableGroupDataSet> _toggleableGroup = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var panel in _linked)
        {
            panel.InitializeIfNot();
            panel.BeginIfNot();
            _toggleableGroup.Required.AddToggleable(panel.sceneObject);
        }
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var panel in _linked)
        {
            _toggleableGroup.Required.RemoveToggleable(panel.sceneObject);
            panel.StopIfNot();
        }
    }
}
