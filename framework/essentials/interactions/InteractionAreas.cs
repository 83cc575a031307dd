namespace Norvane;

/// <summary>Base class for areas that receive contacts directly, filter them by tags, and report what has entered and left.</summary>
public abstract class InteractionArea<P> : Component
{
    [Authored] InteractionFilter _interactionFilter = new();

    protected virtual void OnEnterPassed(P interaction, IActor? actor) { }
    protected virtual void OnExitPassed(P interaction, IActor? actor) { }

    protected void JudgeEntry(P interaction, SceneObject other)
    {
        if (_interactionFilter.ApplyFilter(other, out var actor)) OnEnterPassed(interaction, actor);
    }

    protected void JudgeExit(P interaction, SceneObject other)
    {
        if (_interactionFilter.ApplyFilter(other, out var actor)) OnExitPassed(interaction, actor);
    }
}

/// <summary>A solid area. On entering, the collider's object is checked; on leaving, that of its body.</summary>
public abstract class SolidArea<P> : InteractionArea<P>
{
    public event Action<P, IActor?>? onCollisionEnterEvent;
    public event Action<P, IActor?>? onCollisionExitEvent;

    protected override void OnEnterPassed(P contact, IActor? actor) => onCollisionEnterEvent?.Invoke(contact, actor);
    protected override void OnExitPassed(P contact, IActor? actor) => onCollisionExitEvent?.Invoke(contact, actor);
}

public class CollisionArea2D : SolidArea<Contact>, IContactListener
{
    void IContactListener.WhenContactBegan(Contact contact) => JudgeEntry(contact, contact.Other.sceneObject);
    void IContactListener.WhenContactEnded(Contact contact) => JudgeExit(contact, contact.SceneObject);
}

[Toolkit]
public class CollisionArea : SolidArea<Contact3D>, IContactListener3D
{
    void IContactListener3D.WhenContactBegan(Contact3D contact) => JudgeEntry(contact, contact.Other.sceneObject);
    void IContactListener3D.WhenContactEnded(Contact3D contact) => JudgeExit(contact, contact.SceneObject);
}

/// <summary>An area that objects can enter. Contains one entry for each collider inside.</summary>
public abstract class TriggerArea<P> : InteractionArea<P> where P : Component
{
    readonly Dictionary<P, IActor?> _triggeredActors = [];

    public event Action<P, IActor?>? onTriggerEnterEvent;
    public event Action<P, IActor?>? onTriggerExitEvent;

    public IReadOnlyDictionary<P, IActor?> TriggeredActors => _triggeredActors;

    protected override void OnEnterPassed(P other, IActor? actor)
    {
        _triggeredActors[other] = actor;
        onTriggerEnterEvent?.Invoke(other, actor);
    }

    protected override void OnExitPassed(P other, IActor? actor)
    {
        _triggeredActors.Remove(other);
        onTriggerExitEvent?.Invoke(other, actor);
    }
}

public class TriggerArea2D : TriggerArea<Collider>, ITriggerListener
{
    void ITriggerListener.WhenTriggerEntered(Collider other) => JudgeEntry(other, other.sceneObject);
    void ITriggerListener.WhenTriggerExited(Collider other) => JudgeExit(other, other.sceneObject);
}

public class TriggerArea3D : TriggerArea<Collider3D>, ITriggerListener3D
{
    void ITriggerListener3D.WhenTriggerEntered(Collider3D other) => JudgeEntry(other, other.sceneObject);
    void ITriggerListener3D.WhenTriggerExited(Collider3D other) => JudgeExit(other, other.sceneObject);
}
