namespace Norvane;

/// <summary>Points to another object, perhaps through further pointers.</summary>
public interface IReferencePointer<out T>
{
    /// <summary>Null if there is no target, or if it has been destroyed.</summary>
    T? Pointed { get; }
    /// <summary>The object at the end of the chain.</summary>
    T? GetFinal();
}
