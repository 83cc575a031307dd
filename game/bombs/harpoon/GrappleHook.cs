namespace Blastrix;

/// <summary>Draws a rope that is thrown and reeled in. Call its update methods each frame, or use its routines.</summary>
public class GrappleHook : Component
{
    /// <summary>The start of the rope in the routines.</summary>
    public Transform? from;
    public Material? grappleHookMaterial;
    public LineTexture grappleHookTextureMode = LineTexture.Repeat;
    public float grappleHookWidth = 0.1f;
    public int grappleHookResolution = 20;
    public float grappleHookThrowDelay = 0.2f, grappleHookThrowDuration = 1;
    public Vector2 grappleHookThrowPeriod = new(5, 10), grappleHookThrowAmplitude = new(0.25f, 1);
    public float grappleHookReelDelay = 0.2f, grappleHookReelDuration = 1;
    public Vector2 grappleHookReelPeriod = new(20, 25), grappleHookReelAmplitude = new(2, 4);
    readonly RopeSimulator _throwPhase = new(affectZ: false), _reelPhase = new(affectZ: false);
    LineRenderer? _line;

    public LineRenderer Line => _line ??= CreateLine();
    public bool IsThrowing { get; private set; }
    public bool IsReeling { get; private set; }

    bool IsBusy => IsThrowing || IsReeling;
    Vector3 Origin => (from ?? transform).Position;

    protected override void WhenEnabled() => Hide();
    protected override void WhenDisabled() => Hide();

    /// <summary>Picks new random waves for the next throw and reel.</summary>
    public void InitializePhases()
    {
        _throwPhase.Regenerate(grappleHookThrowPeriod, grappleHookThrowAmplitude);
        _reelPhase.Regenerate(grappleHookReelPeriod, grappleHookReelAmplitude);
        ApplyResolution(Line);
    }

    public void UpdateThrowPhaseRendering(Vector3 startPosition, Vector3 endPosition, float t)
    {
        for (var i = 0; i < Line.PointCount; i++) Line[i] = _throwPhase.GetThrowPhase(startPosition, endPosition, Section(i), t);
    }

    /// <param name="isLineerPull">If true, draws a straight rope.</param>
    public void UpdateReelPhaseRendering(Vector3 startPosition, Vector3 endPosition, float t, bool isLineerPull)
    {
        for (var i = 0; i < Line.PointCount; i++)
            Line[i] = isLineerPull ? Vector3.Lerp(startPosition, endPosition, Section(i))
                : _reelPhase.GetReelPhase(startPosition, endPosition, Section(i), t);
    }

    /// <summary>Returns null while a throw or reel is running.</summary>
    public Routine? ThrowGrapple(Transform endPoint) => IsBusy ? null : StartRoutine(Throw(endPoint));

    /// <summary>Returns null while a throw or reel is running.</summary>
    public Routine? ReelGrapple(Transform fromPoint, bool isLineer) => IsBusy ? null : StartRoutine(Reel(fromPoint, isLineer));

    /// <summary>Throws the rope and reels it in again.</summary>
    public void AutoGrapple(Transform endPoint)
    {
        if (!IsBusy) StartRoutine(ThrowAndReel());

        IEnumerator ThrowAndReel()
        {
            yield return Throw(endPoint);
            yield return Reel(endPoint, isLineer: false);
        }
    }

    IEnumerator Throw(Transform endPoint)
    {
        InitializePhases();
        IsThrowing = true;
        if (grappleHookThrowDelay > 0) yield return Wait.Seconds(grappleHookThrowDelay);
        Line.enabled = true;
        yield return Animate(grappleHookThrowDuration, t => UpdateThrowPhaseRendering(Origin, endPoint.Position, t));
        IsThrowing = false;
    }

    IEnumerator Reel(Transform fromPoint, bool isLineer)
    {
        if (!isLineer) ApplyResolution(Line);
        IsReeling = true;
        if (grappleHookReelDelay > 0) yield return Wait.Seconds(grappleHookReelDelay);
        yield return Animate(grappleHookReelDuration, t => UpdateReelPhaseRendering(Origin, fromPoint.Position, t, isLineer));
        Line.enabled = IsReeling = false;
    }

    static IEnumerator Animate(float seconds, Action<float> draw)
    {
        for (var elapsed = 0f; elapsed < seconds; elapsed += Clock.Delta)
        {
            draw(elapsed / seconds);
            yield return Wait.Frame;
        }
        draw(1);
    }

    float Section(int index) => index / (Line.PointCount - 1f);

    void Hide() => Line.enabled = IsThrowing = IsReeling = false;

    LineRenderer CreateLine()
    {
        var created = GetComponent<LineRenderer>() ?? sceneObject.AddComponent<LineRenderer>();
        if (grappleHookMaterial is not null) created.SharedMaterial = grappleHookMaterial;
        (created.IsInWorld, created.enabled) = (true, false);
        created.Style.Texture = grappleHookTextureMode;
        created.Style.StartWidth = created.Style.EndWidth = grappleHookWidth;
        ApplyResolution(created);
        return created;
    }

    void ApplyResolution(LineRenderer rope) => rope.PointCount = Math.Max(2, grappleHookResolution);
}
