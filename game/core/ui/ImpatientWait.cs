namespace Blastrix;

/// <summary>A show that the player can cut short: a click on its button, which may cover the whole panel, ends the wait at once.</summary>
public static class ImpatientWait
{
    public static IEnumerator ClickOr(this Button button, float seconds)
    {
        var end = Clock.RealNow + seconds;
        return button.ClickOr(() => Clock.RealNow >= end);
    }

    public static IEnumerator ClickOr(this Button button, Routine routine) => button.ClickOr(() => routine.IsEnded);

    // The button takes presses only meanwhile, so it may lie above those that come next.
    static IEnumerator ClickOr(this Button button, Func<bool> isOver)
    {
        var isClicked = false;
        void OnClicked() => isClicked = true;
        button.Clicked += OnClicked;
        button.sceneObject.SetActive(true);
        while (!isClicked && !isOver()) yield return Wait.Frame;
        button.Clicked -= OnClicked;
        button.sceneObject.SetActive(false);
    }
}
