namespace Engine;

/// <summary>
/// Components that want to hear what enters a trigger. They stand on the object of either collider or of its body, and hear
/// also while they are disabled, so that an area that was just switched off learns of the exits.
/// </summary>
public interface ITriggerListener
{
    void WhenTriggerEntered(Collider other) { }
    /// <summary>After every step in which the other is still inside.</summary>
    void WhenTriggerStayed(Collider other) { }
    /// <summary>Also when either side was disabled or destroyed; the other one may be gone by then.</summary>
    void WhenTriggerExited(Collider other) { }
}

/// <summary>Components that want to hear of solid contacts, on the object of either collider or of its body.</summary>
public interface IContactListener
{
    void WhenContactBegan(Contact contact) { }
    /// <summary>After every step in which the two still touch.</summary>
    void WhenContactStayed(Contact contact) { }
    void WhenContactEnded(Contact contact) { }
}

/// <summary>A solid contact as one of its two sides sees it.</summary>
/// <param name="Own">The receiver's collider.</param>
/// <param name="Other">The collider it touches.</param>
/// <param name="Point">Where they touch, in the world.</param>
/// <param name="Normal">From the receiver to the other side.</param>
/// <param name="RelativeVelocity">The other's velocity minus one's own, before the impact: upwards for one who came down.</param>
public readonly record struct Contact(Collider Own, Collider Other, Vector2 Point, Vector2 Normal, Vector2 RelativeVelocity)
{
    /// <summary>The other side's body, if it has one.</summary>
    public Body? Body => Other.Body;

    /// <summary>The object of the other side's body, or of its collider if it has none.</summary>
    public SceneObject SceneObject => Other.Body.OrNull()?.sceneObject ?? Other.sceneObject;
}
