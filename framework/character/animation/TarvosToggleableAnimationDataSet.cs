/*
 * Stores one optional clip for each of the two movements and the two resting poses; callers can
 * only read them and must be ready for null.
 */
namespace Norvane;

/// <summary>The four animations of an object that opens and closes.</summary>
[Toolkit]
public class TarvosToggleableAnimationDataSet : DataSet
{
    [Authored] ClipTransition? _openingClip;
    [Authored] ClipTransition? _openedClip;
    [Authored] ClipTransition? _closingClip;
    [Authored] ClipTransition? _closedClip;

    public ClipTransition? OpeningClip => _openingClip;
    public ClipTransition? OpenedClip => _openedClip;
    public ClipTransition? ClosingClip => _closingClip;
    public ClipTransition? ClosedClip => _closedClip;
}
