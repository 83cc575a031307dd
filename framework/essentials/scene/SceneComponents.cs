namespace Norvane;

// Small things that scenes and panels do by themselves, without an actor.

/// <summary>Covers the screen until the level greets the player for the first time, and is gone then.</summary>
public class BluescreenFixCanvas : Component
{
    [Authored] EventField _greet = new();

    protected override void WhenCreated() => _greet.Register(null, OnGreet);
    protected override void WhenDestroyed() => _greet.Unregister(null, OnGreet);

    void OnGreet(EventArgs args) => Objects.Destroy(sceneObject);
}

/// <summary>Lets what is seen while authoring be hidden in the game.</summary>
public class SetActiveAtAwake : Component
{
    [Authored] bool _isActive = true;

    protected override void WhenCreated() => sceneObject.SetActive(_isActive);
}

/// <summary>Tells others when a finger comes down on a part of the UI, or slides onto it, and when it leaves.</summary>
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

/// <summary>Brings a scene that is started by itself to the frame rate of the game.</summary>
public class FPSLimiter : Component
{
    protected override void WhenStarted() => App.TargetFrameRate = 60;
}
