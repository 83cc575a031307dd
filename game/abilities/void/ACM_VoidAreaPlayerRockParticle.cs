/*
 * Covers a void area with a grid of points and holds a pooled particle only for those near the
 * camera's view. Starting computes the points from the collider's bounds, each tick retrieves or
 * returns particles as the view moves, and stopping returns the rest. The two arrays run in
 * parallel: an index means the same point in both, and a null object means that the point has no
 * particle.
 */
namespace Blastrix;

/// <summary>Fills the visible part of a void area with pooled particles, one for each point of a grid.</summary>
public class ACM_VoidAreaPlayerRockParticle : ActorBehaviour
{
    const float GridSize = 5, Margin = 2, Z = 0.1f;

    [Authored] DSGetter<IGOPool> _scenePool = DSGetter<IGOPool>.SingleGlobal();
    [Authored] SceneObject _rockParticle;
    readonly Vector3[] _corners = new Vector3[4];
    Vector2[] _rockParticlePoints = [];
    SceneObject?[] _rockParticleObjects = [];

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _scenePool.GetDataSet(Actor);
        var bounds = Actor.GetDataSet<DS_VoidArea>().AreaCollider.Bounds;
        // The points start at the lower left corner of the bounds. A size of 23 by 12 gives 4.6
        // and 2.4, rounded to 5 columns and 2 rows, so 10 points with columns at 0, 5, 10, 15 and
        // 20 from the left edge.
        _rockParticlePoints =
        [
            .. from column in Enumerable.Range(0, (bounds.Size.X / GridSize).RoundToInt())
            from row in Enumerable.Range(0, (bounds.Size.Y / GridSize).RoundToInt())
            select bounds.Min.XY() + GridSize * new Vector2(column, row),
        ];
        _rockParticleObjects = new SceneObject?[_rockParticlePoints.Length];
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        for (var i = 0; i < _rockParticleObjects.Length; i++) Return(i);
        (_rockParticlePoints, _rockParticleObjects) = ([], []);
    }

    protected override void WhenTicked()
    {
        if (Camera.Main is not { } camera) return;
        // The distance reaches the plane z = 0: a camera at z = -10 gives 10. The corners are
        // local to the camera, hence TransformPoint below, and corners 0 and 2 are opposite ones.
        camera.GetCorners(-camera.transform.Position.Z, _corners);
        var (min, max) = (camera.transform.TransformPoint(_corners[0]).XY(), camera.transform.TransformPoint(_corners[2]).XY());
        var view = new Rect(min, max - min);
        for (var i = 0; i < _rockParticlePoints.Length; i++)
            if (!view.Overlaps(Rect.FromCenter(_rockParticlePoints[i], new(GridSize + Margin)))) Return(i);
            else if (_rockParticleObjects[i] is null)
            {
                _rockParticleObjects[i] = _scenePool.Required.Retrieve(_rockParticle, _rockParticlePoints[i].XYZ(Z), Quaternion.Identity);
                _rockParticleObjects[i]?.transform.SetParent(transform);
            }
    }

    void Return(int index)
    {
        _rockParticleObjects[index].OrNull()?.GetComponent<IGOPoolMember>()!.ReturnToPool();
        // An empty slot lets WhenTicked retrieve a particle again once the point is back in view.
        _rockParticleObjects[index] = null;
    }
}
