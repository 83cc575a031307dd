/*
 * Maps the bones of a humanoid rig to named fields, so that other code can reach them without
 * searching. InsertBones asks the animator for each bone, stores its transform and name, and then
 * uses the names of the hands to find the grab and aim points beneath them. Configuring the
 * component runs the same search. The getters return what the last search stored, except
 * GetBodyPoint, which asks the animator directly.
 */
namespace Norvane;

/// <summary>The bones of a figure, and the points at its hands by which it holds things and aims.</summary>
public class HumanoidBodyTransform : Component, IConfigured
{
    [Authored] Animator _animator;
    /// <summary>
    /// Not touched by InsertBones, so it has to be assigned here or through the property.
    /// </summary>
    [Authored] Transform? _root;
    [Authored] Transform? _hips, _lowerSpine, _middleSpine, _upperSpine, _neck, _head;
    [Authored] Transform? _rightHand, _rightLowerArm, _rightUpperArm, _rightShoulder;
    [Authored] Transform? _leftHand, _leftLowerArm, _leftUpperArm, _leftShoulder;
    [Authored] Transform? _rightThigh, _rightCalf, _rightFoot;
    [Authored] Transform? _leftThigh, _leftCalf, _leftFoot;
    /// <summary>
    /// Appended to the name of the hand bone: a hand called "hand_r" needs a grab point called
    /// "hand_r_grab". The aim suffix works the same way.
    /// </summary>
    [Authored] string _grabSuffix = "_grab";
    [Authored] Transform? _handRightGrab, _handLeftGrab;
    [Authored] string _aimSuffix = "_aim";
    [Authored] Transform? _handRightAim, _handLeftAim;
    /// <summary>
    /// These names are results, not search terms: Insert overwrites them with the names of the
    /// bones it finds.
    /// </summary>
    [Authored] string _hipsName = "", _lowerSpineName = "", _middleSpineName = "", _upperSpineName = "", _neckName = "", _headName = "";
    [Authored] string _rightThighName = "", _rightCalfName = "", _rightFootName = "";
    [Authored] string _leftThighName = "", _leftCalfName = "", _leftFootName = "";
    [Authored] string _rightShoulderName = "", _rightUpperArmName = "", _rightLowerArmName = "", _rightHandName = "";
    [Authored] string _leftShoulderName = "", _leftUpperArmName = "", _leftLowerArmName = "", _leftHandName = "";

    /// <summary>
    /// Setting another animator leaves the stored bones as they are; call InsertBones afterwards to
    /// take them from the new rig.
    /// </summary>
    public Animator Animator { get => _animator; set => _animator = value; }
    public Transform? Root { get => _root; set => _root = value; }
    public Transform? Hips => _hips;
    public Transform? LowerSpine => _lowerSpine;
    public Transform? MiddleSpine => _middleSpine;
    public Transform? UpperSpine => _upperSpine;
    public Transform? Neck => _neck;
    public Transform? Head => _head;
    public Transform? RightHand => _rightHand;
    public Transform? RightLowerArm => _rightLowerArm;
    public Transform? RightUpperArm => _rightUpperArm;
    public Transform? RightShoulder => _rightShoulder;
    public Transform? LeftHand => _leftHand;
    public Transform? LeftLowerArm => _leftLowerArm;
    public Transform? LeftUpperArm => _leftUpperArm;
    public Transform? LeftShoulder => _leftShoulder;
    public Transform? RightThigh => _rightThigh;
    public Transform? RightCalf => _rightCalf;
    public Transform? RightFoot => _rightFoot;
    public Transform? LeftThigh => _leftThigh;
    public Transform? LeftCalf => _leftCalf;
    public Transform? LeftFoot => _leftFoot;
    public Transform? HandRightGrab => _handRightGrab;
    public Transform? HandLeftGrab => _handLeftGrab;
    public Transform? HandRightAim => _handRightAim;
    public Transform? HandLeftAim => _handLeftAim;

    void IConfigured.WhenConfigured() => InsertBones();

    /// <summary>Finds all bones and hand points again.</summary>
    public void InsertBones()
    {
        // Comes before the lookups, so that they run against the animator's current hierarchy. The
        // animator must be assigned, as it is used without a check.
        _animator.Rebind();
        Insert(HumanBone.Head, ref _head, ref _headName);
        // The three spine fields follow the rig from top to bottom: UpperChest, Chest, Spine. A
        // rig without one of these bones leaves that field null, and no neighbour takes its place.
        Insert(HumanBone.UpperChest, ref _upperSpine, ref _upperSpineName);
        Insert(HumanBone.Chest, ref _middleSpine, ref _middleSpineName);
        Insert(HumanBone.Spine, ref _lowerSpine, ref _lowerSpineName);
        Insert(HumanBone.Hips, ref _hips, ref _hipsName);
        Insert(HumanBone.Neck, ref _neck, ref _neckName);
        Insert(HumanBone.RightHand, ref _rightHand, ref _rightHandName);
        Insert(HumanBone.RightLowerArm, ref _rightLowerArm, ref _rightLowerArmName);
        Insert(HumanBone.RightUpperArm, ref _rightUpperArm, ref _rightUpperArmName);
        Insert(HumanBone.RightShoulder, ref _rightShoulder, ref _rightShoulderName);
        Insert(HumanBone.LeftHand, ref _leftHand, ref _leftHandName);
        Insert(HumanBone.LeftLowerArm, ref _leftLowerArm, ref _leftLowerArmName);
        Insert(HumanBone.LeftUpperArm, ref _leftUpperArm, ref _leftUpperArmName);
        Insert(HumanBone.LeftShoulder, ref _leftShoulder, ref _leftShoulderName);
        Insert(HumanBone.RightUpperLeg, ref _rightThigh, ref _rightThighName);
        Insert(HumanBone.RightLowerLeg, ref _rightCalf, ref _rightCalfName);
        Insert(HumanBone.RightFoot, ref _rightFoot, ref _rightFootName);
        Insert(HumanBone.LeftUpperLeg, ref _leftThigh, ref _leftThighName);
        Insert(HumanBone.LeftLowerLeg, ref _leftCalf, ref _leftCalfName);
        Insert(HumanBone.LeftFoot, ref _leftFoot, ref _leftFootName);
        // The hand points come last because they need the hand transforms and names found above.
        // Without a hand, its points become null too, so no point of an earlier rig remains.
        _handRightGrab = _rightHand?.Find(_rightHandName + _grabSuffix);
        _handLeftGrab = _leftHand?.Find(_leftHandName + _grabSuffix);
        _handRightAim = _rightHand?.Find(_rightHandName + _aimSuffix);
        _handLeftAim = _leftHand?.Find(_leftHandName + _aimSuffix);
    }

    /// <summary>Returns null for bones other than the hands.</summary>
    public Transform? GetAimPoint(HumanBone bone) => bone switch
    {
        HumanBone.LeftHand => _handLeftAim,
        HumanBone.RightHand => _handRightAim,
        _ => null,
    };

    /// <inheritdoc cref="GetAimPoint"/>
    public Transform? GetGrabPoint(HumanBone bone) => bone switch
    {
        HumanBone.LeftHand => _handLeftGrab,
        HumanBone.RightHand => _handRightGrab,
        _ => null,
    };

    /// <summary>
    /// Works for bones that have no field here, and reflects a changed animator at once, unlike the
    /// stored bones.
    /// </summary>
    public Transform? GetBodyPoint(HumanBone bone) => _animator.FindBone(bone);

    /// <summary>
    /// Writes through both references even when the bone is missing, which leaves null and an empty
    /// name. Transforms assigned by hand are therefore lost on each search.
    /// </summary>
    void Insert(HumanBone bone, ref Transform? slot, ref string slotName)
    {
        slot = _animator.FindBone(bone);
        slotName = slot?.name ?? "";
    }
}
