namespace Blastrix;

/// <summary>Shows a score without a position above the camera's follow target.</summary>
public class ControlFloatingScoreTextsState : MonoStateComponent
{
    const float InFront = 1.1f;

    [Authored, Resolved] DSVarGetter<Transform?> _cameraFollowTarget = DSVarGetter<Transform?>.SingleGlobal();
    [Authored] EventField<int> _scoreBufferingEnded = new();
    [Authored] SceneObject _floatingScoreTextPrefab;
    [Authored] float _scoreTextOffset = 1;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_scoreBufferingEnded, OnScore);
    }

    void OnScore(EventArgs args, int score)
    {
        if (_cameraFollowTarget.Value.OrNull() is not { } target) return;
        GOPool!.Retrieve(_floatingScoreTextPrefab)!.GetComponent<FloatingScoreText>()!
            .SetTextAndPlay(target.Position + new Vector3(0, _scoreTextOffset, -InFront), score.ToString());
    }
}

/// <summary>
/// Distributes a blast's score over the walls around it, or shows it at the unit if it is small or there are no walls nearby.
/// </summary>
public class ControlFloatingRadialScoreTextsState : MonoStateComponent
{
    const int MaxScoreForOneText = 7, ScoreForAllRays = 35, MaxRays = 7, RaysBetweenPauses = 3, FramesBetweenTexts = 6;
    const float WidestFan = 284, RayShareOfRadius = 0.65f;

    static readonly Vector3 _inFront = -Vector3.UnitZ;

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _playerPhysicsDataset = new();
    [Authored] EventField<RadialScoreEndArgs> _scoreBufferingEnded = new();
    [Authored] SceneObject _floatingScoreTextPrefab;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_scoreBufferingEnded, OnScore);
        UntilExit(StopAllRoutines);
    }

    void OnScore(EventArgs args, RadialScoreEndArgs burst)
    {
        if (burst.TotalScore > MaxScoreForOneText) StartRoutine(ShowOnWalls(burst));
        else if (burst.TotalScore > 0) ShowAtUnit(burst.TotalScore);
    }

    IEnumerator ShowOnWalls(RadialScoreEndArgs burst)
    {
        // Each burst needs its own list, because the next one can start while this one is still placing its texts.
        List<Vector3> points = [];
        yield return FindWalls(burst, points);
        if (points.Count < 2)
        {
            ShowAtUnit(burst.TotalScore);
            yield break;
        }

        points.Shuffle();
        var (share, rest) = Math.DivRem(burst.TotalScore, points.Count);
        for (var i = 0; i < points.Count; i++)
        {
            var score = i < points.Count - 1 ? share : share + rest;
            TakeText().SetTextAndPlay(points[i] + _inFront, burst.AvaragePosition, score.ToString());
            for (var frame = 0; frame < FramesBetweenTexts; frame++) yield return Wait.Frame;
        }
    }

    IEnumerator FindWalls(RadialScoreEndArgs burst, List<Vector3> points)
    {
        yield return Wait.Frame;
        var strength = MathF.Min((float)burst.TotalScore / ScoreForAllRays, 1);
        var rays = 0;
        foreach (var direction in RadialHelper.GetDirections(_playerPhysicsDataset.Required.Position, strength * WidestFan,
            (strength * MaxRays).RoundToInt()))
        {
            var hit = BrixLayersHelper.Raycast(burst.AvaragePosition, direction, burst.HighestRadius * RayShareOfRadius,
                BrixLayersHelper.KnownLayers.ForeGround);
            if (hit) points.Add(hit.Point.XYZ());
            if (++rays % RaysBetweenPauses == 0) yield return Wait.Frame;
            yield return Wait.Frame;
        }
    }

    void ShowAtUnit(int score) => TakeText().SetTextAndPlay(Actor.FinalUser.MovementTransform.Position + _inFront, score.ToString());
    FloatingScoreText TakeText() => GOPool!.Retrieve(_floatingScoreTextPrefab)!.GetComponent<FloatingScoreText>()!;
}
