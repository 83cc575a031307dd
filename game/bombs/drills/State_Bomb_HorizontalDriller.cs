using static Blastrix.BrixLayersHelper;

namespace Blastrix;

/// <summary>
/// Shoots a drill head on a cable into the rock on each side. The heads drill outwards and place bombs, which then explode from the far
/// ends inwards. The last blast is at the unit.
/// </summary>
public class State_Bomb_HorizontalDriller : State_SpecialBomb
{
    const string FreezeRequestKey = "HorizontalDriller";
    const float Hop = 2, MinSettleTime = 0.5f, BombGrowTime = 0.25f;

    static readonly int _ground = GetLayer(KnownLayers.Environment, KnownLayers.ForeGround);

    [Authored, Resolved] DSGetter<BrixTimelineDataset> _drillerSoundTimeline = new();
    [Authored] GenericKey _cameraKey;
    [Authored] Transform _followTarget;
    [Authored] float _diggerThrowSpeed = 8;
    [Authored] float _diggerThrowDistance = 5;
    [Authored] TimelineDirector _stabSound;
    [Authored] SceneObject _stabParticle;
    [Authored] SceneObject _drillerBlueprint;
    [Authored] float _drillerStartDelay;
    [Authored] float _bombDropDistance = 1;
    [Authored] float _bombExplodeDelayPerEach;
    [Authored] GrappleHook _cableRight;
    [Authored] GrappleHook _cableLeft;
    [Authored] AudioSource _cableThrowSound;

    sealed class Side(Vector2 direction, GrappleHook cable)
    {
        public readonly Vector2 Direction = direction;
        public readonly GrappleHook Cable = cable;
        /// <summary>Placed, but not exploded yet; the farthest is on top.</summary>
        public readonly Stack<IActor> Bombs = [];
        /// <summary>Null if there was no rock within reach.</summary>
        public TerrainDigger? Head;
        /// <summary>Once true, the head finishes its tunnel and returns to its pool by itself.</summary>
        public bool HasStarted;
    }

    public float DrillerDepth => BombAttributes.Range;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!TakeControl()) return;
        Actor.MovementTransform.Rotation = Quaternion.Identity;
        Side[] sides = [new(Vector2.UnitX, _cableRight), new(-Vector2.UnitX, _cableLeft)];
        Lease.OnEnd(() => Array.ForEach(sides, Clear));
        StartRoutine(MainFunctionality(sides));
    }

    IEnumerator MainFunctionality(Side[] sides)
    {
        yield return StartRoutine(SettleRigidbody());
        foreach (var side in sides) yield return StartRoutine(ThrowDriller(side));
        if (Array.FindAll(sides, side => side.Head is not null) is [_, ..] inRock) yield return StartRoutine(MakeTunnels(inRock));
        MoveToUnit();
        Explode();
        Lease.Dispose();
    }

    IEnumerator SettleRigidbody()
    {
        UnitBody.AddForce(new(0, Hop), ForceMode.Impulse);
        Lease.Constrain(position: false, rotation: true);
        yield return Wait.Seconds(Math.Max(Lease.SettleUpright(), MinSettleTime));
        Lease.Freeze(FreezeRequestKey);
        MoveToUnit();
    }

    IEnumerator ThrowDriller(Side side)
    {
        var start = UnitBody.Position + side.Direction * UnitRadius / 2;
        var hit = Physics.CircleCast(start, UnitRadius / 2, side.Direction, _diggerThrowDistance, _ground);
        if (!hit) yield break;

        var facing = Rotations.Look(Vector3.UnitZ, -side.Direction.XYZ());
        var head = GOPool!.Retrieve(_drillerBlueprint, start.XYZ(), facing)!.transform;
        side.Head = head.GetComponent<TerrainDigger>();
        _followTarget.Position = head.Position;
        Lease.Follow(_followTarget);
        side.Cable.sceneObject.SetActive(true);
        side.Cable.transform.Position = head.Position;
        side.Cable.ThrowGrapple(head);
        _cableThrowSound.Play();

        var duration = hit.Distance / _diggerThrowSpeed;
        for (var time = 0f; time < duration;)
        {
            time += Clock.Delta;
            var share = NorqEasing.EaseInSine(0, 1, (time / duration).Clamp01());
            _followTarget.Position = head.Position = (start + side.Direction * hit.Distance * share).XYZ();
            yield return null;
        }
        Lease.Shake(1);
        _stabSound.Play();
        GOPool.Retrieve(_stabParticle, head.Position, Quaternion.Identity);
    }

    IEnumerator MakeTunnels(Side[] sides)
    {
        Lease.ChangeCamera(_cameraKey);
        yield return Wait.Seconds(_drillerStartDelay);
        PlayUntilEnd(_drillerSoundTimeline.Required);
        Lease.EndFollowing(_followTarget);
        foreach (var drilling in Array.ConvertAll(sides, side => StartRoutine(DrillHorizontal(side)))) yield return drilling;

        _drillerSoundTimeline.Required.StopIfNot();
        Lease.EndCamera(_cameraKey);
        foreach (var blasting in Array.ConvertAll(sides, side => StartRoutine(ExplodeBombs(side)))) yield return blasting;

        foreach (var side in sides) side.Cable.ReelGrapple(side.Head!.transform, false);
        while (_cableRight.IsReeling || _cableLeft.IsReeling) yield return null;
    }

    IEnumerator DrillHorizontal(Side side)
    {
        var head = side.Head!;
        (head.UserActor, side.HasStarted) = (Actor, true);
        head.StartDigging(head.transform.Position, side.Direction, DrillerDepth, depthMultiplier: 1, onEnded: null);
        for (var lastDrop = UnitBody.transform.Position; head.IsDigging;)
        {
            var position = head.transform.Position;
            side.Cable.Line.SetPoints(side.Cable.transform.Position, position);
            if (Vector3.Distance(position, lastDrop) > _bombDropDistance) LayBomb(side, lastDrop = position);
            yield return null;
        }
    }

    void LayBomb(Side side, Vector3 position)
    {
        var bomb = SpawnSubBomb(position, Quaternion.Identity, useStackedAttributes: true);
        bomb.BeginIfNot();
        bomb.transform.LocalScale = Vector3.Zero;
        Lease.Own(bomb.transform.ScaleTo(1, BombGrowTime).Eased(Ease.OutBack));
        side.Bombs.Push(bomb);
    }

    IEnumerator ExplodeBombs(Side side)
    {
        while (side.Bombs.TryPop(out var bomb))
        {
            SetOff(bomb);
            yield return Wait.Seconds(_bombExplodeDelayPerEach);
        }
    }

    static void Clear(Side side)
    {
        if (!side.HasStarted) side.Head.OrNull()?.StopDigging();
        while (side.Bombs.TryPop(out var bomb))
            if (bomb.IsAlive()) bomb.StopIfNot();
        if (side.Cable.IsAlive()) side.Cable.sceneObject.SetActive(false);
    }
}
