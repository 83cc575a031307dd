/*
 * Moves the dynamic parts of a skin along their own directions. Entry collects them and applies
 * the current status, and later status changes go through the same handler. That handler places
 * the parts at once, except in Dynamic, where the per-frame Slide takes over: it probes for rock
 * with one part at a time, in turn, and eases the whole set towards the target distances. Target
 * and speed are stored in the part objects of the skin's data set.
 */
namespace Blastrix;

/// <summary>Extends the dynamic parts of a skin until they touch rock, or sets them to the distance for the skin's status.</summary>
public class State_BlastrixSkinBodyPartsControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataSet = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_BlastrixSkin> _shellVisualPartsDataset = new();
    readonly QueryFilter _contactFilter =
        BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround, BrixLayersHelper.KnownLayers.Environment);
    DS_BlastrixSkin.BlastrixModelPart[] _parts = [];
    int _nextProbed;

    protected override void OnEnter()
    {
        base.OnEnter();
        var skin = _shellVisualPartsDataset.Required;
        _parts = Array.FindAll(skin.ShellVisualParts, part => part.IsDynamicPart);
        skin.onStatusChanged += OnStatusChanged;
        UntilExit(() => skin.onStatusChanged -= OnStatusChanged);
        // The event reports later changes only, so the present status is applied by hand. This
        // needs _parts to be filled, and the old status given here is ignored by the handler.
        OnStatusChanged(Actor, ShellVisualPartsStatus.SnappedToMax, skin.Status);
        // Without dynamic parts, Slide would index an empty array and divide by zero in the
        // modulo.
        if (_parts.Length > 0) RegisterUpdate(UpdateMode.Update, Slide);
    }

    void OnStatusChanged(IActor skin, ShellVisualPartsStatus oldStatus, ShellVisualPartsStatus status)
    {
        _nextProbed = 0;
        foreach (var part in _parts)
        {
            part.TargetDistance = status == ShellVisualPartsStatus.SnappedToMin ? part.MinMovement : part.MaxMovement;
            // A dynamic part stays where it is and slides from there, aiming at its maximum until
            // its first probe.
            if (status == ShellVisualPartsStatus.Dynamic) continue;
            var distance = status == ShellVisualPartsStatus.SnappedToMiddle ? (part.MinMovement + part.MaxMovement) / 2
                : part.TargetDistance;
            (part.Part.LocalPosition, part.Part.LocalRotation) = ((part.PartDirection * distance).XYZ(), Quaternion.Identity);
        }
    }

    void Slide()
    {
        if (_shellVisualPartsDataset.Required.Status != ShellVisualPartsStatus.Dynamic) return;
        Probe(_parts[_nextProbed]); // one part per frame is enough
        _nextProbed = (_nextProbed + 1) % _parts.Length;
        // Covers a fraction of the remaining way: a frame of 0.02 s at speed 8 covers 16 percent,
        // at speed 30 it covers 60. The clamp makes a long frame end on the target instead of
        // beyond it.
        foreach (var part in _parts)
            part.Part.LocalPosition =
                Vector3.Lerp(part.Part.LocalPosition, (part.PartDirection * part.TargetDistance).XYZ(),
                    (Clock.Delta * part.CurrentSpeed).Clamp01());
    }

    void Probe(DS_BlastrixSkin.BlastrixModelPart part)
    {
        // Use the part's parent, which stays upright while the body rolls, and is mirrored when the unit faces left.
        var look = part.Part.Parent!;
        var middle = HVectorMath.Normalize((look.TransformPoint(part.PartDirection.XYZ()) - look.Position).XY(), out _);
        var origin = _physicsDataSet.Required.Rigidbody!.Position;
        // With a PartRayAngle of 4 the rays point at -2, 0 and 2 degrees from the middle. The
        // first one that hits decides, even if a later one would find nearer rock.
        for (var ray = -1; ray <= 1; ray++)
        {
            var hit = Physics.Raycast(origin, middle.Rotate(ray * part.PartRayAngle / 2), part.MaxMovement, _contactFilter);
            if (hit.Collider is null) continue;
            (part.TargetDistance, part.CurrentSpeed) = (hit.Distance, part.HitPositionSpeed);
            return;
        }
        (part.TargetDistance, part.CurrentSpeed) = (part.MaxMovement, part.RePositionSpeed);
    }
}
