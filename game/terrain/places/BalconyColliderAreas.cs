namespace Blastrix;

/// <summary>A balcony that is there only while somebody is inside the trigger.</summary>
public class SimpleBalconyColliderArea : TriggerArea2D
{
    [Authored] SceneObject _balcony = null!;

    protected override void WhenEnabled() => _balcony.SetActive(false);

    protected override void OnEnterPassed(Collider other, IActor? actor)
    {
        base.OnEnterPassed(other, actor);
        _balcony.SetActive(true);
    }

    protected override void OnExitPassed(Collider other, IActor? actor)
    {
        base.OnExitPassed(other, actor);
        if (TriggeredActors.Count == 0) _balcony.SetActive(false);
    }
}

/// <summary>A balcony that appears when somebody enters one area, and stays until they leave another, usually larger one.</summary>
public class AdvancedBalconyColliderArea : Component
{
    [Authored] ActorDetectingArea _activateArea = null!;
    [Authored] ActorDetectingArea _deactivateArea = null!;
    [Authored] SceneObject _balcony = null!;

    protected override void WhenEnabled()
    {
        _balcony.SetActive(false);
        _activateArea.onActorEnter += Show;
        _deactivateArea.onActorExit += Hide;
    }

    protected override void WhenDisabled()
    {
        _activateArea.onActorEnter -= Show;
        _deactivateArea.onActorExit -= Hide;
    }

    void Show(IActor actor, Collider? collider) => _balcony.SetActive(true);
    void Hide(IActor actor, Collider? collider) => _balcony.SetActive(false);
}
