namespace Blastrix;

/// <summary>Animates the fragments of a broken object: they jump, lie on the ground for a while, then shrink and disappear.</summary>
static class Fragments
{
    const float Rise = 5;

    /// <summary>Moves a fragment back to its position in the whole object.</summary>
    public static void Restore(Body piece, Vector3 localPosition)
    {
        Tweens.Kill(piece.transform);
        piece.sceneObject.SetActive(true);
        piece.transform.LocalPosition = localPosition;
        piece.transform.LocalScale = Vector3.One;
        piece.ResetVelocities();
    }

    public static void Throw(Body piece) => piece.AddForce(new(Chance.Range(-Rise, Rise), Rise), ForceMode.Impulse);

    /// <summary>One fragment per frame, to spread the work.</summary>
    public static IEnumerator Vanish(IEnumerable<Body> pieces, float secondsBefore = 2, float shrinkSeconds = 1)
    {
        yield return Wait.Seconds(secondsBefore);
        foreach (var piece in pieces)
        {
            if (piece.sceneObject.IsActive) piece.transform.ScaleTo(0, shrinkSeconds);
            yield return null;
        }
        yield return Wait.Seconds(shrinkSeconds);
        foreach (var piece in pieces)
        {
            piece.sceneObject.SetActive(false);
            yield return null;
        }
    }
}
