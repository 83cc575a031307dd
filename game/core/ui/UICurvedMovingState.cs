namespace Blastrix;

/// <summary>A flight across the UI: start, end, speed and size.</summary>
public class UICurvedMovingDataset : DataSet
{
    /// <summary>Both in the world space of the canvas.</summary>
    public Vector3 StartPosition, EndPosition;
    public Transform FirstControlPoint;
    public Transform SecondControlPoint;
    public Transform ThirdControlPoint;
    public PathFollower SplineController;
    /// <summary>In units per second, and the increase per second.</summary>
    public float BaseSpeed = 0.5f, Acceleration = 2.5f;
    public float SizeUpSpeed = 10;
    /// <summary>The share of the path after which it shrinks.</summary>
    public float SizeDownPosition = 0.7f;
    public float TargetSize = 0.4f;
    public float SizeDownSpeed = 10;

    /// <summary>Called on arrival.</summary>
    [RunTime] public Action? OnMoved;

    /// <summary>The parent to which the actor returns afterwards.</summary>
    public Transform? OldParent { get; set; }
    public Transform MovingTransform => SplineController.transform;
}

/// <summary>Moves the actor across the UI in an arc, then ends its run.</summary>
public class UICurvedMovingState : MonoStateComponent
{
    /// <summary>The arc's height and its position along the straight line, as shares of the line's length.</summary>
    const float Bow = 0.2f;

    [Authored, Resolved] DSGetter<UICurvedMovingDataset> _uiCurvedDataSet = new();
    bool _hasArrived;

    UICurvedMovingDataset Flight => _uiCurvedDataSet.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        var (start, way) = (Flight.StartPosition, Flight.EndPosition - Flight.StartPosition);
        Flight.FirstControlPoint.Position = start;
        Flight.SecondControlPoint.Position = start + Bow * (way + new Vector3(-way.Y, way.X, 0));
        Flight.ThirdControlPoint.Position = Flight.EndPosition;
        Flight.MovingTransform.LocalScale = Vector3.Zero;
        Flight.SplineController.enabled = true;
        Flight.SplineController.Share = 0;
        StartRoutine(Fly());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        Flight.SplineController.Arrived -= OnArrived;
        Land();
    }

    IEnumerator Fly()
    {
        yield return null;
        _hasArrived = false;
        var follower = Flight.SplineController;
        var (speed, size) = (Flight.BaseSpeed, 0f);
        follower.Speed = speed;
        follower.Arrived += OnArrived;
        follower.Play();
        while (!_hasArrived)
        {
            // It only accelerates while it grows.
            follower.Speed = speed += Clock.Delta * Flight.Acceleration * size;
            if (follower.Share < Flight.SizeDownPosition)
            {
                if (size < 1) size += Flight.SizeUpSpeed * Clock.Delta;
            }
            else if (size > Flight.TargetSize) size -= Flight.SizeDownSpeed * Clock.Delta;
            Flight.MovingTransform.LocalScale = new(size);
            yield return null;
        }
    }

    void OnArrived()
    {
        _hasArrived = true;
        Flight.SplineController.Arrived -= OnArrived;
        Land();
        Flight.OnMoved?.Invoke();
        FinishIfNot();
        Actor.StopIfNot();
    }

    void Land()
    {
        Flight.SplineController.Stop();
        Flight.SplineController.enabled = false;
        Actor.transform.SetParent(Flight.OldParent);
    }
}
