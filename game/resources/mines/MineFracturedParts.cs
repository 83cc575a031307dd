/*
 * Activates, throws and removes the pieces of one broken ore object, and limits them by a static
 * count that all instances share. The routine adds its pieces to the count, and Forget takes them
 * off when the routine ends or the component is disabled.
 */
namespace Blastrix;

/// <summary>The fragments of broken ore. If there are already many, the next ore breaks into fewer.</summary>
public class MineFracturedParts : Component
{
    const int Crowd = 20, PiecesInCrowd = 5;

    readonly Dictionary<Body, Vector3> _brokenPiecesInitialPositions = [];
    Renderer[] _childRenderers = [];
    int _activeFragmentCount;

    static MineFracturedParts() => Statics.OnReset(() => BrokenFragmentCount = 0);

    /// <summary>The number of all fragments at the moment.</summary>
    public static int BrokenFragmentCount { get; private set; }

    protected override void WhenCreated()
    {
        // Inactive pieces are included, since a run in a crowd turns some off. The places stored
        // here are where Restore puts the pieces in later runs.
        foreach (var piece in sceneObject.GetComponentsInChildren<Body>(includeInactive: true))
            _brokenPiecesInitialPositions.Add(piece, piece.transform.LocalPosition);
        _childRenderers = [.. sceneObject.GetComponentsInChildren<Renderer>(includeInactive: true)];
    }

    protected override void WhenDisabled()
    {
        Forget();
        foreach (var renderer in _childRenderers) renderer.SharedMaterial = null;
    }

    public Routine ActivateFracturedParts(Material? material) => StartRoutine(ActivateFracturedPartsRoutine(material));

    public IEnumerator ActivateFracturedPartsRoutine(Material? material)
    {
        var pieces = _brokenPiecesInitialPositions.Keys;
        // With 19 fragments counted, an object of 12 pieces still uses all 12, which makes 31.
        // From 20 on it uses 5 at most.
        _activeFragmentCount = BrokenFragmentCount < Crowd ? pieces.Count : Math.Min(pieces.Count, PiecesInCrowd);
        BrokenFragmentCount += _activeFragmentCount;

        var number = 0;
        foreach (var (piece, place) in _brokenPiecesInitialPositions)
            if (number++ < _activeFragmentCount) Fragments.Restore(piece, place);
            else piece.sceneObject.SetActive(false);
        foreach (var renderer in _childRenderers) renderer.SharedMaterial = material;

        yield return Wait.Step;
        yield return Wait.Step;
        foreach (var piece in pieces)
            if (piece.sceneObject.IsActive) Fragments.Throw(piece);
        yield return Fragments.Vanish(pieces);
        Forget();
        sceneObject.SetActive(false);
    }

    /// <summary>
    /// Setting the own share to 0 lets a second call, as from WhenDisabled after the routine has
    /// ended, subtract nothing.
    /// </summary>
    void Forget()
    {
        BrokenFragmentCount -= _activeFragmentCount;
        _activeFragmentCount = 0;
    }
}
