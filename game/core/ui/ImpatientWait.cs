namespace Blastrix;

/// <summary>Waits that the player can skip by clicking a button, which may cover the whole panel.</summary>
public static class ImpatientWait
{
    public static IEnumerator ClickOr(this Button button, float seconds)
    {
        var end = Clock.RealNow + seconds;
        return button.ClickOr(() => Clock.RealNow >= end);
    }

    public static IEnumerator ClickOr(this Button button, Routine routine) => button.ClickOr(() => routine.IsEnded);

    // Enable the button only during the wait, so that it does not block the buttons below it afterwards.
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
