namespace Norvane;

// Small components for scenes and panels that need no actor.

/// <summary>Covers the screen until the first level greets the player, then destroys itself.</summary>
[Toolkit]
public class BluescreenFixCanvas : Component
{
    [Authored] EventField _greet = new();

    protected override void WhenCreated() => _greet.Register(null, OnGreet);
    protected override void WhenDestroyed() => _greet.Unregister(null, OnGreet);

    void OnGreet(EventArgs args) => Objects.Destroy(sceneObject);
}

/// <summary>Hides an object in the game that is only needed while authoring.</summary>
[Toolkit]
public class SetActiveAtAwake : Component
{
    [Authored] bool _isActive = true;

    protected override void WhenCreated() => sceneObject.SetActive(_isActive);
}

/// <summary>Raises events when a finger touches a part of the UI or slides onto it, and when it leaves.</summary>
public class PointerEnterExitBehaviour : Component, IPointerEnter, IPointerExit
{
    public event Action<PointerEvent>? onPointerEnter;
    public event Action<PointerEvent>? onPointerExit;
    bool _isEntered;

    public bool IsEntered => _isEntered;

    void IPointerEnter.OnPointerEnter(PointerEvent pointer)
    {
        _isEntered = true;
        onPointerEnter?.Invoke(pointer);
    }

    void IPointerExit.OnPointerExit(PointerEvent pointer)
    {
        _isEntered = false;
        onPointerExit?.Invoke(pointer);
    }
}

/// <summary>Sets the game's frame rate, for scenes that are started on their own.</summary>
public class FPSLimiter : Component
{
    protected override void WhenStarted() => App.TargetFrameRate = 60;
}
