namespace Engine;

/// <summary>The bones of a figure with two arms and two legs, by the numbers that stored data uses.</summary>
public enum HumanBone
{
    Hips = 0,
    LeftUpperLeg = 1,
    RightUpperLeg = 2,
    LeftLowerLeg = 3,
    RightLowerLeg = 4,
    LeftFoot = 5,
    RightFoot = 6,
    Spine = 7,
    Chest = 8,
    Neck = 9,
    Head = 10,
    LeftShoulder = 11,
    RightShoulder = 12,
    LeftUpperArm = 13,
    RightUpperArm = 14,
    LeftLowerArm = 15,
    RightLowerArm = 16,
    LeftHand = 17,
    RightHand = 18,
    UpperChest = 54,
}

/// <summary>Finds a figure's bones, which are objects with fixed names.</summary>
public static class HumanBones
{
    /// <summary>Returns the bone of the animator's figure; null if it has none of that name.</summary>
    public static Transform? FindBone(this Animator animator, HumanBone bone) => FindBelow(animator.transform, NameOf(bone));

    static string NameOf(HumanBone bone) => bone switch
    {
        HumanBone.Spine => "LowerSpine",
        HumanBone.Chest => "MiddleSpine",
        HumanBone.UpperChest => "UpperSpine",
        HumanBone.LeftUpperLeg => "LeftThigh",
        HumanBone.RightUpperLeg => "RightThigh",
        HumanBone.LeftLowerLeg => "LeftCalf",
        HumanBone.RightLowerLeg => "RightCalf",
        _ => bone.ToString(),
    };

    static Transform? FindBelow(Transform root, string name)
    {
        foreach (var child in root.Children)
            if (child.name == name) return child;
            else if (FindBelow(child, name) is { } found) return found;
        return null;
    }
}
