namespace Norvane;

/// <summary>Handles clicks on buttons that spend something.</summary>
public static class TradeButtons
{
    /// <summary>Adds a listener to each button, and returns the action that removes them.</summary>
    public static Action Listen(MonoStateComponent state, Button[] buttons, Action<Button> onClick)
    {
        Action remove = () => { };
        foreach (var button in buttons)
        {
            button.Clicked += OnClicked;
            remove += () => button.Clicked -= OnClicked;

            void OnClicked()
            {
                if (state.IsRunning) onClick(button);
            }
        }
        return remove;
    }

    public static void SetActive(this Button[] buttons, bool isActive)
    {
        foreach (var button in buttons)
            if (button.IsAlive()) button.sceneObject.SetActive(isActive);
    }
}
