namespace Blastrix;

/// <summary>Blurs the world while there is at least one request: enables a blur pass and lowers the render scale.</summary>
public class MenuBlurController : NonPersistentSingleton<MenuBlurController>
{
    public const string BlurFeatureName = "PostProcessRenderFeatures";

    [Authored] PassList _rendererData;
    [Authored] float _panelOpenedRenderScale = 0.35f;
    [Authored] float _blurInDuration = 0.5f;
    [Authored] float _blurOutDuration = 0.5f;
    readonly HashSet<string> _requestIDs = [];

    /// <summary>Whether a page or panel covers the world.</summary>
    public static bool IsBlurred => Instance is { _requestIDs.Count: > 0 };

    protected override void OnInitialize() { }

    protected override void OnValidDestroy()
    {
        SwitchFeature(false);
        Drawing.RenderScaleDeparture = default;
    }

    /// <summary>Does nothing in a scene without a controller.</summary>
    public static void RequestBlur(string requestID) => Instance?.RequestBlurInstance(requestID);
    public static void RemoveBlur(string requestID) => Instance?.RemoveBlurInstance(requestID);

    public void RequestBlurInstance(string requestID)
    {
        if (_requestIDs.Add(requestID) && _requestIDs.Count == 1) SetBlurred(true);
    }

    public void RemoveBlurInstance(string requestID)
    {
        if (_requestIDs.Remove(requestID) && _requestIDs.Count == 0) SetBlurred(false);
    }

    void SetBlurred(bool isBlurred)
    {
        SwitchFeature(isBlurred);
        StopAllRoutines();
        if (IsActiveAndEnabled) StartRoutine(isBlurred ? Fade(0, 1, _blurInDuration) : Fade(1, 0, _blurOutDuration));
    }

    void SwitchFeature(bool isActive) => _rendererData.Find(BlurFeatureName)?.IsActive = isActive;

    IEnumerator Fade(float from, float to, float duration)
    {
        for (var elapsed = 0f; elapsed < duration;)
        {
            elapsed += Clock.Delta;
            Drawing.RenderScaleDeparture = new(_panelOpenedRenderScale, float.Lerp(from, to, Math.Min(elapsed / duration, 1)));
            yield return Wait.Frame;
        }
        if (to == 0) Drawing.RenderScaleDeparture = default;
    }
}

/// <summary>Hides a widget while a page of the menu is open, because the page's close button is at the same place.</summary>
public class HiddenOverPages : FadingGroup
{
    protected override bool IsInTheWay => MenuBlurController.IsBlurred;
}

/// <summary>Keeps the world blurred while it runs.</summary>
public class State_MenuBlurRequest : MonoStateComponent
{
    protected override void OnEnter()
    {
        base.OnEnter();
        var id = Actor.ActorID;
        MenuBlurController.RequestBlur(id);
        UntilExit(() => MenuBlurController.RemoveBlur(id));
    }
}
