/*
 * On enter, takes an object from the default pool, hangs it on the joint that the actor's registry
 * holds for the key, and sets its local pose. On exit it can hand the object back.
 */
namespace Blastrix;

/// <summary>Attaches a pooled object to one of the actor's named joints.</summary>
public class State_SpawnToTransformKey : MonoStateComponent
{
    [Authored, Resolved] DSGetter<TransformRegistryDataSet> _transformData = new();
    [Authored] SceneObject _blueprint;
    [Authored] TransformKey _transformKey;
    [Authored] Vector3 _offset, _rotation, _scale = Vector3.One;
    [Authored] bool _returnPoolOnExit;
    SceneObject? _spawnedInstance;

    protected override void OnEnter()
    {
        base.OnEnter();
        var registry = _transformData.Required;
        // Without the key in the registry, nothing is taken from the pool.
        _spawnedInstance = registry.Contains(_transformKey) ? DefaultPoolProvider.Retrieve(_blueprint) : null;
        if (_spawnedInstance?.transform is not { } hung) return;
        hung.SetParent(registry.Get(_transformKey), keepWorldPose: false);
        (hung.LocalPosition, hung.LocalEulerAngles, hung.LocalScale) = (_offset, _rotation, _scale);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Without the flag, the object stays on the joint and only the reference is dropped.
        if (_returnPoolOnExit && _spawnedInstance.IsAlive()) _spawnedInstance.GetComponent<GOPoolMember>()?.ReturnToPool();
        _spawnedInstance = null;
    }
}
