namespace Norvane;

/// <summary>Points to another object, perhaps through further pointers.</summary>
public interface IReferencePointer<out T>
{
    T? Pointed { get; }
    /// <summary>The object at the end of the chain.</summary>
    T? GetFinal();
}
