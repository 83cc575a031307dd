namespace Norvane;

/// <summary>Puts the parts of one figure on another: their bones are found again there by name.</summary>
public static class SkinnedMeshUtility
{
    /// <summary>Copies all parts of a figure to the other; an empty entry for each that failed.</summary>
    public static SceneObject?[] CreateSkinnedMeshFromMeshObject(SceneObject meshObject, Transform? rootBoneTransform, SceneObject targetRig) =>
        [.. meshObject.GetComponentsInChildren<SkinnedMeshRenderer>().Select(part => ProcessSkinnedMesh(part, rootBoneTransform, targetRig))];

    public static SceneObject? ProcessSkinnedMesh(SkinnedMeshRenderer injectedRenderer, Transform? targetBoneTransform, SceneObject targetRig)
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
    /// Hangs a part on the bones of a figure. Their names come from its twin in the figure it was made for, which is called
    /// like the part's picture; a bone that is missing leaves its place empty.
    /// </summary>
    public static void TakeBonesOf(this SkinnedMeshRenderer part, SceneObject madeFor, Transform figure)
    {
        var twin = madeFor.transform.FindNamedTransformInChildren(part.Sprite!.name)!.GetComponent<SkinnedMeshRenderer>()!;
        part.RootBone = Counterpart(twin.RootBone);
        part.Bones = [.. twin.Bones.Select(Counterpart)];

        Transform? Counterpart(Transform? bone) => bone is null ? null : figure.FindNamedTransformInChildren(bone.name);
    }
}
