namespace Blastrix;

/// <summary>Play script commands for the pictures of films.</summary>
static class FilmPlayCommands
{
    enum Switch { Off, On }

    const int AboveAllCameras = 1000;

    static RigCamera? view;

    static FilmPlayCommands() => Statics.OnReset(() => view = null);

    /// <summary>Hides everything on the screen except the titles, or shows it again. What is hidden can still be used.</summary>
    [PlayCommand("hud")]
    static void ShowHud(Switch position) =>
        Canvas.LowestDrawnOrder = position == Switch.On ? int.MinValue
            : Assets.Find<SceneObject>("FilmTitle")!.GetComponent<Canvas>()!.Order;

    /// <summary>Hides an object of a panel, for instance a counter, even before it has anything to show.</summary>
    [PlayCommand("hide")]
    static void Hide(string name)
    {
        foreach (var found in OnScreen.Find(name).ToArray()) found.sceneObject.SetActive(false);
    }

    /// <summary>
    /// Moves the camera to a view of this height, of the unit or a point, in that many seconds. The game's own cameras wait until "view 0".
    /// </summary>
    [PlayCommand("view")]
    static void ShowView(float height, float x = float.NaN, float y = float.NaN, float seconds = 1)
    {
        Objects.FindFirst<CameraRig>()!.BlendTime = seconds;
        if (view.IsAlive()) Objects.Destroy(view.sceneObject);
        if (height == 0) return;
        view = new SceneObject("FilmCamera").AddComponent<RigCamera>();
        view.Priority = AboveAllCameras;
        var distance = height / 2 / MathF.Tan(view.FieldOfView / 2 * MathF.PI / 180);
        if (float.IsNaN(y))
            (view.Follow, view.Offset, view.Lag) = (BRIXPlayerHelper_Blastrix.MovementTransform, new(0, 0, -distance), 0.11f);
        else view.transform.Position = new(x, y, -distance);
    }

    /// <summary>Shows a title for two seconds.</summary>
    [PlayCommand("title")]
    static void ShowTitle(string text) =>
        Objects.Clone(Assets.Find<SceneObject>("FilmTitle")!).GetComponentInChildren<Label>()!.Text = text;

    [PlayCommand("logo")]
    static void ShowLogo() => Objects.Clone(Assets.Find<SceneObject>("FilmLogo")!);
}
