namespace Blastrix;

/// <summary>Base class for states on a tutorial's panel. They also run while the panel is closed.</summary>
public abstract class LessonPanelState : FirstRunState
{
    /// <summary>Makes the button close the panel, and calls back when it has closed.</summary>
    protected void CloseWith(Button button, Action onClosed)
    {
        var panel = Actor.GetDataSet<DS_IToggleable>();
        var isAnswered = false;
        button.Clicked += OnClicked;
        panel.onClosed += OnClosed;
        UntilExit(() =>
        {
            button.Clicked -= OnClicked;
            panel.onClosed -= OnClosed;
        });

        void OnClicked()
        {
            isAnswered = true;
            Unregister();
            ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
        }

        void OnClosed(DS_IToggleable closed)
        {
            if (!isAnswered) return;
            isAnswered = false;
            onClosed();
        }
    }
}
