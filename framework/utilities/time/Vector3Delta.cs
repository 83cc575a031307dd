namespace Norvane;

/// <summary>The current and the previous position of a point, and the difference.</summary>
public struct Vector3Delta
{
    public Vector3 Current { get; private set; }
    public Vector3 Past { get; private set; }
    public readonly Vector3 Difference => Current - Past;

    public void SetCurrent(Vector3 vector) => Current = vector;
    public void UpdatePast() => Past = Current;
    public void Reset(Vector3 vector) => Current = Past = vector;
}
