/*
 * Switches a roof between three conditions: hidden, intact and destroyed. Deactivate, Stable and
 * UnStable set the flags and let Show toggle the collider, the intact object and the pieces to
 * match. CollapseIfReached moves an intact roof on to destroyed, where the bodies of the pieces
 * move them and Shrink scales them away. The roof then stays destroyed until Stable or Deactivate
 * is called.
 */
namespace Blastrix;

/// <summary>Covers a hole in the ground. A blast breaks it into pieces, which fall and shrink.</summary>
public class TerrainRoof : Component
{
    [Authored] SceneObject _stableObject;
    /// <summary>Each child is a piece with a body.</summary>
    [Authored] SceneObject _unstableParent;
    [Authored] Collider _roofCollider;
    [Authored] float _scaleOutDelay = 1;
    [Authored] float _scaleOutDuration = 0.5f;
    [Authored] Vector2 _leftEdgePoint, _rightEdgePoint;

    /// <summary>
    /// Local positions of the pieces before they first fall, to which ResetPieces returns them.
    /// </summary>
    readonly Dictionary<Body, Vector3> _restPositions = [];
    Routine? _shrinking;

    /// <summary>True from its destruction until it is placed again.</summary>
    public bool IsUnstable { get; set; }
    /// <summary>True while it is intact or destroyed, false while it is hidden.</summary>
    public bool IsActive { get; set; }
    public Collider Collider2D => _roofCollider;
    public Vector2 LeftEdgePointInWorldSpace => transform.TransformPoint(_leftEdgePoint.XYZ()).XY();
    public Vector2 RightEdgePointInWorldSpace => transform.TransformPoint(_rightEdgePoint.XYZ()).XY();

    protected override void WhenCreated()
    {
        // Every child needs a Body, because a null key makes the dictionary throw.
        foreach (var piece in _unstableParent.transform.Children)
            _restPositions[piece.sceneObject.GetComponent<Body>()!] = piece.LocalPosition;
    }

    protected override void WhenDisabled() => Deactivate();

    public void Deactivate()
    {
        IsActive = false;
        Show(isIntact: false, isFalling: false);
    }

    public void Stable()
    {
        (IsUnstable, IsActive) = (false, true);
        Show(isIntact: true, isFalling: false);
        ResetPieces();
    }

    public void UnStable()
    {
        (IsUnstable, IsActive) = (true, true);
        // The pieces are reset before they are shown, so that they start whole and at rest where
        // the intact roof was.
        ResetPieces();
        Show(isIntact: false, isFalling: true);
        // Must come after Show, which stops the routine held in _shrinking.
        _shrinking = StartRoutine(Shrink());
    }

    /// <summary>Breaks an intact roof if the blast reaches its collider.</summary>
    public void CollapseIfReached(in ExplosionSignalArgs explosion)
    {
        // Past this check the roof is intact, so its collider is enabled for the distance test.
        // Further blasts do not restart the fall.
        if (!IsActive || IsUnstable) return;
        var nearest = _roofCollider.ClosestPoint(explosion.Position.XY());
        if (explosion.ExplosionRadius > Vector3.Distance(nearest.XYZ(), explosion.Position)) UnStable();
    }

    void Show(bool isIntact, bool isFalling)
    {
        // Otherwise an earlier Shrink would go on scaling the pieces, and hide them during a later
        // fall.
        StopRoutine(_shrinking);
        _roofCollider.enabled = isIntact;
        _stableObject.SetActive(isIntact);
        _unstableParent.SetActive(isFalling);
    }

    void ResetPieces()
    {
        foreach (var (piece, position) in _restPositions)
        {
            (piece.Velocity, piece.AngularVelocity) = (default, 0);
            (piece.transform.LocalPosition, piece.transform.LocalScale) = (position, Vector3.One);
        }
    }

    IEnumerator Shrink()
    {
        yield return Wait.Seconds(_scaleOutDelay);
        for (var elapsed = 0f; elapsed < _scaleOutDuration; elapsed += Clock.Delta)
        {
            // Scales linearly from 1 towards 0: with a duration of 0.5, the scale is 0.5 after
            // 0.25 seconds. A duration of 0 skips the loop, and so the division.
            foreach (var piece in _restPositions.Keys) piece.transform.LocalScale = new(1 - elapsed / _scaleOutDuration);
            yield return null;
        }
        _unstableParent.SetActive(false);
    }
}
