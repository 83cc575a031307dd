namespace Engine;

/// <summary>
/// For components that respond to triggers. They must be on the object of either collider or its body. They are also called while disabled,
/// so that a trigger that was just switched off receives the exit events.
/// </summary>
public interface ITriggerListener
{
    void WhenTriggerEntered(Collider other) { }
    /// <summary>Called after every step in which the other collider is still inside.</summary>
    void WhenTriggerStayed(Collider other) { }
    /// <summary>Also called when either collider is disabled or destroyed. The other one may already be destroyed.</summary>
    void WhenTriggerExited(Collider other) { }
}

/// <summary>For components that respond to collisions, on the object of either collider or its body.</summary>
public interface IContactListener
{
    void WhenContactBegan(Contact contact) { }
    /// <summary>Called after every step in which the colliders still touch.</summary>
    void WhenContactStayed(Contact contact) { }
    void WhenContactEnded(Contact contact) { }
}

/// <summary>A collision, as seen by one of the two colliders.</summary>
/// <param name="Own">The receiver's collider.</param>
/// <param name="Other">The other collider.</param>
/// <param name="Point">The point of contact in world space.</param>
/// <param name="Normal">From the receiver to the other collider.</param>
/// <param name="RelativeVelocity">
/// The other's velocity minus the receiver's, before the collision. It points up if the receiver fell on the other one.
/// </param>
public readonly record struct Contact(Collider Own, Collider Other, Vector2 Point, Vector2 Normal, Vector2 RelativeVelocity)
{
    /// <summary>The other collider's body; null if it has none.</summary>
    public Body? Body => Other.Body;

    /// <summary>The object of the other collider's body, or that of the collider if it has no body.</summary>
    public SceneObject SceneObject => Other.Body.OrNull()?.sceneObject ?? Other.sceneObject;
}
