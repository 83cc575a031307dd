/*
 * Switches off the global main canvas once the actor's toggleable has opened and switches it back
 * on when closing begins. Both closing events share one handler, and stopping the behaviour calls
 * it too, so the canvas also returns if the panel is stopped while open.
 */
namespace Blastrix;

/// <summary>Hides the main canvas while a panel is completely open, until it starts to close.</summary>
public class ACM_DeActivateMainCanvasWhileToggleableOpened : ActorBehaviour
{
    DS_IToggleable _toggleable = null!;
    Canvas? _hidden;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _toggleable = Actor.GetDataSet<DS_IToggleable>();
        _toggleable.onOpened += OnToggleableOpened;
        _toggleable.onBeginClosing += OnToggleableClosing;
        _toggleable.onClosed += OnToggleableClosing;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _toggleable.onOpened -= OnToggleableOpened;
        _toggleable.onBeginClosing -= OnToggleableClosing;
        _toggleable.onClosed -= OnToggleableClosing;
        OnToggleableClosing(_toggleable);
    }

    void OnToggleableOpened(DS_IToggleable panel)
    {
        _hidden = GlobalDataSets.GetDataSet<DS_Canvas>().Canvas;
        _hidden.enabled = false;
    }

    void OnToggleableClosing(DS_IToggleable panel)
    {
        // After the first closing call the field is null, so the later calls from onClosed or from
        // stopping change nothing.
        if (_hidden.IsAlive()) _hidden.enabled = true;
        _hidden = null;
    }
}
