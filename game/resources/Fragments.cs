namespace Blastrix;

/// <summary>What becomes of the pieces when something in the ground bursts: they jump, lie a while, shrink and are gone.</summary>
static class Fragments
{
    const float Rise = 5;
    static readonly Wait _lying = Wait.Seconds(2), _shrinking = Wait.Seconds(1);

    /// <summary>Puts a piece back to where it was in the whole.</summary>
    public static void Restore(Body piece, Vector3 localPosition)
    {
        Tweens.Kill(piece.transform);
        piece.sceneObject.SetActive(true);
        piece.transform.LocalPosition = localPosition;
        piece.transform.LocalScale = Vector3.One;
        piece.ResetVelocities();
    }

    public static void Throw(Body piece) => piece.AddForce(new(Chance.Range(-Rise, Rise), Rise), ForceMode.Impulse);

    /// <summary>One piece a frame, so that no frame has much to do.</summary>
    public static IEnumerator Vanish(IEnumerable<Body> pieces)
    {
        yield return _lying;
        foreach (var piece in pieces)
        {
            if (piece.sceneObject.IsActive) piece.transform.ScaleTo(0, 1);
            yield return null;
        }
        yield return _shrinking;
        foreach (var piece in pieces)
        {
            piece.sceneObject.SetActive(false);
            yield return null;
        }
    }
}
