namespace Norvane;

/// <summary>The shape of a 3D collider.</summary>
public enum PrimitiveType { Sphere, Capsule, Cylinder, Cube }

/// <summary>
/// Places a collider on every vertex of the object's mesh. In scenes and blueprints this is done when the content is loaded.
/// </summary>
[Toolkit]
public class PlaceColliderOnVertices : Component, IConfigured
{
    /// <summary>Colliders that are closer together count as duplicates.</summary>
    const float MinDistance = 0.05f;

    public PrimitiveType PrimitiveType;
    public Vector3 Scale = Vector3.One;
    public List<Collider3D> PlacedColliders = [];

    public void PlaceColliders(bool destroyOld)
    {
        if (destroyOld)
        {
            foreach (var old in PlacedColliders) Objects.Destroy(old.sceneObject);
            PlacedColliders.Clear();
        }
        foreach (var corner in GetComponent<MeshRenderer>()!.Mesh!.Vertices) PlacedColliders.Add(PlaceOn(corner));
    }

    /// <summary>Removes children at the same position as another one.</summary>
    public void ClearDuplicates()
    {
        var taken = new List<Vector3>();
        var doubles = new List<SceneObject>();
        foreach (var child in transform.Children)
            if (taken.Exists(place => Vector3.Distance(place, child.Position) < MinDistance)) doubles.Add(child.sceneObject);
            else taken.Add(child.Position);
        Log.Info("destroy list length " + doubles.Count, this);
        foreach (var twin in doubles) Objects.DestroyNow(twin);
        PlacedColliders.RemoveAll(collider => !collider.IsAlive());
    }

    Collider3D PlaceOn(Vector3 corner)
    {
        var place = new SceneObject(PrimitiveType.ToString(), transform) { Layer = sceneObject.Layer };
        place.transform.LocalPosition = corner;
        place.transform.Rotation = Rotations.Look(transform.Position - place.transform.Position);
        place.transform.LocalScale = Scale;
        return PrimitiveType switch
        {
            PrimitiveType.Sphere => place.AddComponent<SphereCollider3D>(),
            PrimitiveType.Cube => place.AddComponent<BoxCollider3D>(),
            _ => place.AddComponent<CapsuleCollider3D>(),
        };
    }

    void IConfigured.WhenConfigured() => PlaceColliders(destroyOld: true);
}
