namespace Blastrix;

/// <summary>Marks an object and its children as static. They can still be moved.</summary>
public class MakeStaticOnEnable : Component
{
    Transform[] _transforms = [];

    protected override void WhenCreated() => _transforms = GetComponentsInChildren<Transform>(includeInactive: true);
    protected override void WhenEnabled() => MakeStatic(true);

    public void MakeStatic(bool isStatic)
    {
        if (_transforms.Length == 0) _transforms = GetComponentsInChildren<Transform>(includeInactive: true);
        foreach (var part in _transforms) part.sceneObject.IsStatic = isStatic;
    }

    public void Teleport(Vector3 newPosition)
    {
        MakeStatic(false);
        transform.Position = newPosition;
        MakeStatic(true);
    }
}
