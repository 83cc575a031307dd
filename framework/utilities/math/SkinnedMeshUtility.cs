namespace Norvane;

/// <summary>Copies the skinned parts of one figure to another, and finds their bones there by name.</summary>
public static class SkinnedMeshUtility
{
    /// <summary>Copies all parts of a figure to the other one. The result has a null entry for each part that failed.</summary>
    public static SceneObject?[] CreateSkinnedMeshFromMeshObject(SceneObject meshObject, Transform? rootBoneTransform,
        SceneObject targetRig) =>
            [.. meshObject.GetComponentsInChildren<SkinnedMeshRenderer>()
                .Select(part => ProcessSkinnedMesh(part, rootBoneTransform, targetRig))];

    public static SceneObject? ProcessSkinnedMesh(SkinnedMeshRenderer injectedRenderer, Transform? targetBoneTransform,
        SceneObject targetRig)
    {
        var boneNames = injectedRenderer.Bones.Select(bone => bone?.name ?? "").ToArray();
        var clone = Objects.Clone(injectedRenderer.sceneObject, targetRig.transform);
        if (!targetBoneTransform.IsAlive())
        {
            Log.Error("Root object is not set!", targetRig);
            return null;
        }
        var renderer = clone.GetComponent<SkinnedMeshRenderer>()!;
        renderer.Bones = [.. boneNames.Select(targetBoneTransform.FindNamedTransformInChildren)];
        renderer.RootBone = targetBoneTransform;
        return clone;
    }

    /// <summary>
    /// Binds a part to the bones of a figure. The bone names come from the part with the same sprite name in the original figure. A missing
    /// bone leaves a null entry.
    /// </summary>
    public static void TakeBonesOf(this SkinnedMeshRenderer part, SceneObject madeFor, Transform figure)
    {
        var twin = madeFor.transform.FindNamedTransformInChildren(part.Sprite!.name)!.GetComponent<SkinnedMeshRenderer>()!;
        part.RootBone = Counterpart(twin.RootBone);
        part.Bones = [.. twin.Bones.Select(Counterpart)];

        Transform? Counterpart(Transform? bone) => bone is null ? null : figure.FindNamedTransformInChildren(bone.name);
    }
}
