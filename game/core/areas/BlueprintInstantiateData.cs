namespace Blastrix;

/// <summary>Instantiates a blueprint once under a given parent, when it is first needed.</summary>
public class BlueprintInstantiateData
{
    public Vector3 LocalPosition;
    public Quaternion LocalRotation = Quaternion.Identity;
    public Vector3 LocalScale = Vector3.One;
    public SceneObject? Blueprint;

    public SceneObject? Instance { get; private set; }
    /// <summary>Null if the blueprint is not an actor.</summary>
    public Actor? ActorInstance { get; private set; }

    public void Instantiate(Transform parent)
    {
        if (!Blueprint.IsAlive() || Instance is not null) return;
        Instance = Objects.Clone(Blueprint, parent);
        var place = Instance.transform;
        (place.LocalPosition, place.LocalRotation, place.LocalScale) = (LocalPosition, LocalRotation, LocalScale);
        ActorInstance = Instance.GetComponent<Actor>();
    }

    /// <summary>Afterwards it can be instantiated again.</summary>
    public void DestroyInstance()
    {
        Objects.Destroy(Instance);
        (Instance, ActorInstance) = (null, null);
    }
}

public class BlueprintInstantiateSetup : Component
{
    public BlueprintInstantiateData[] InstantiateData = [];
}
