/*
 * Plays an intro on the two outer gears, then bobs one movable block until it is clicked.
 * GearMatchController calls Initialize, sets the two callbacks and then calls StartTutorial, whose
 * routine runs the steps in turn. The bobbing has no end of its own: ForceComplete stops it, puts
 * the block back and reports the completion. Stop alone halts everything without a callback.
 */
namespace Blastrix;

/// <summary>
/// Shows at the start of each gear puzzle which gears must be connected, and then a block that can move. It only takes a click on that one.
/// </summary>
public class GearMatchTutorial : Component
{
    const float TargetGearGrowth = 0.2f;

    public float GearScaleFrom, GearScaleTo = 1;
    public float GearScaleDuration = 0.5f;
    public AnimationCurve GearScaleCurve = AnimationCurve.EaseInOut(0, 0, 1, 1),
        TargetGearScaleCurve = AnimationCurve.EaseInOut(0, 0, 1, 1);
    public SceneObject? HintIndicatorBlueprint;
    /// <summary>How far the block moves towards the gap, and how fast, in radians per second.</summary>
    public float HintBobDistance = 10, HintBobSpeed = 2;

    ExternalGear _sourceGear = null!, _targetGear = null!;
    Block _emptyBlock = null!;
    Block? _hintBlock;
    Func<Block[]> _getMovableBlocks = null!;
    float _blockSize;
    SceneObject? _hintIndicator;

    /// <summary>Called when the gears have been shown.</summary>
    public Action? OnIntroComplete { get; set; }
    public Action? OnTutorialComplete { get; set; }
    public bool IsIntroComplete { get; private set; }
    public bool IsComplete { get; private set; }

    /// <summary>
    /// The indicator is a child of the empty block and not of this component, so it must be
    /// destroyed separately.
    /// </summary>
    protected override void WhenDestroyed() => Objects.Destroy(_hintIndicator);

    public void Initialize(ExternalGear sourceGear, ExternalGear targetGear, Block emptyBlock, Func<Block[]> getMovableBlocks,
        float blockSize)
    {
        Stop();
        (_sourceGear, _targetGear, _emptyBlock, _getMovableBlocks, _blockSize) =
            (sourceGear, targetGear, emptyBlock, getMovableBlocks, blockSize);
        (IsIntroComplete, IsComplete, _hintBlock) = (false, false, null);
    }

    public void StartTutorial()
    {
        if (!IsComplete) StartRoutine(TutorialSequence());
    }

    public void Stop()
    {
        StopAllRoutines();
        Objects.Destroy(_hintIndicator);
        _hintIndicator = null;
    }

    IEnumerator TutorialSequence()
    {
        yield return StartRoutine(AnimateScale(_sourceGear.transform, GearScaleFrom, GearScaleTo, GearScaleCurve));
        yield return StartRoutine(AnimateScale(_targetGear.transform, 1, 1 + TargetGearGrowth, TargetGearScaleCurve));
        EndIntro();
        yield return Wait.Frame;

        // Takes the first neighbour in the order of GearGrid.Neighbors, so the block at y + 1 if
        // the gap is not in the last row.
        if (_getMovableBlocks() is not [var hintBlock, ..]) yield break;
        _hintBlock = hintBlock;
        SpawnHintIndicator();
        yield return StartRoutine(AnimateBlockHint((RectTransform)hintBlock.transform));
    }

    IEnumerator AnimateScale(Transform gear, float from, float to, AnimationCurve curve)
    {
        for (var elapsed = 0f; elapsed < GearScaleDuration; elapsed += Clock.PanelDelta)
        {
            gear.LocalScale = new(from + (to - from) * curve.Evaluate(elapsed / GearScaleDuration));
            yield return Wait.Frame;
        }
        // The loop ends before the curve is evaluated at 1, so the final size is set here. With a
        // duration of 0, this is the only step.
        gear.LocalScale = new(to);
    }

    /// <summary>
    /// Also runs when the intro is skipped, so it sets both final sizes itself. The target gear
    /// drops from 1.2 back to 1.
    /// </summary>
    void EndIntro()
    {
        _sourceGear.transform.LocalScale = new(GearScaleTo);
        _targetGear.transform.LocalScale = Vector3.One;
        IsIntroComplete = true;
        OnIntroComplete?.Invoke();
    }

    void SpawnHintIndicator()
    {
        if (HintIndicatorBlueprint is null) return;
        _hintIndicator = Objects.Clone(HintIndicatorBlueprint, _emptyBlock.transform);
        ((RectTransform)_hintIndicator.transform).SizeDelta = new(_blockSize);
        // A block above the gap gives 0, one below it 180, one to the right -90 and one to the
        // left 90.
        _hintIndicator.transform.Angle = _hintBlock!.x == _emptyBlock.x ? _hintBlock.y > _emptyBlock.y ? 0 : 180
            : _hintBlock.x > _emptyBlock.x ? -90 : 90;
    }

    IEnumerator AnimateBlockHint(RectTransform block)
    {
        var start = block.AnchoredPosition;
        var direction = new Vector2(_emptyBlock.x - _hintBlock!.x, _emptyBlock.y - _hintBlock.y);
        for (var time = 0f; ; time += Clock.PanelDelta)
        {
            // The negative half of the sine is cut off, so the block rests between two moves. At
            // speed 2, it goes out and back in about 1.57 seconds, 10 units at most, and then
            // waits as long.
            block.AnchoredPosition = start + direction * Math.Max(0, HintBobDistance * MathF.Sin(time * HintBobSpeed));
            yield return Wait.Frame;
        }
    }

    public void OnBlockClicked(Block block)
    {
        if (!IsComplete && block == _hintBlock) ForceComplete();
    }

    /// <summary>Ends the tutorial, also from a button.</summary>
    public void ForceComplete()
    {
        if (IsComplete) return;
        // The routines must stop first, or they would overwrite the sizes and the position set
        // below. IsComplete is set before the callback, and the controller reads it right after
        // the click.
        Stop();
        if (!IsIntroComplete) EndIntro();
        _hintBlock?.UpdatePosition(animate: false);
        IsComplete = true;
        OnTutorialComplete?.Invoke();
    }
}
