/*
 * Watches a bug's attribute: a drop from above zero to zero or less starts Die, and other drops
 * throw out one random ore. Die swaps the living body for loose parts, which fly off and finally
 * shrink away. OnFirstEnable stores the parts' local poses and OnEnter restores them, so the bug
 * can be entered again after a burst.
 */
namespace Blastrix;

/// <summary>Throws out ore at every hit on a mine bug, and bursts the bug when it dies.</summary>
public class State_MineBug : AttributeHandleOwnerState
{
    const float PartSpeed = 5, PartLifetime = 4;

    /// <summary>The spawn area's ores, which replace the blueprint's.</summary>
    [Authored] DSGetter<ListDataSet<ItemKeyProvider>> _droppedMinesDataset = new();
    [Authored] ItemBlast_Fountain _onHitBlast, _onDiedBlast;
    [Authored] List<ItemKeyProvider> _onHitDroppedMines = [];
    [Authored] Body[] _deadBodyParts = [];
    [Authored] SceneObject _aliveBody;

    (Vector2 Position, Quaternion Rotation, Vector3 Scale)[] _initialPoses = [];
    List<ItemKeyProvider> _droppedMines = [];

    protected override bool RegisterModificationApplied => false;
    protected override bool RegisterValueChange => true;

    protected override void OnFirstEnable()
    {
        base.OnFirstEnable();
        _initialPoses = [
            .. _deadBodyParts.Select(part => (part.transform.LocalPosition.XY(), part.transform.LocalRotation, part.transform.LocalScale))];
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // The fallback applies only if no list is shared. A shared but empty list means that the
        // bug drops nothing.
        _droppedMines = _droppedMinesDataset.TryGetDataSet(Actor, out var shared) ? shared.List : _onHitDroppedMines;
        _aliveBody.SetActive(true);
        // Poses are paired with parts by index, so the array of parts must keep its order after
        // the first enabling.
        foreach (var (part, (position, rotation, scale)) in _deadBodyParts.Zip(_initialPoses))
        {
            part.sceneObject.SetActive(false);
            (part.transform.LocalPosition, part.transform.LocalRotation, part.transform.LocalScale) = (position.XYZ(), rotation, scale);
        }
    }

    protected override void OnAttributeChanged(IActor? actor, float oldValue, float newValue)
    {
        if (newValue >= oldValue) return;
        // Only crossing zero counts: 3 to -1 starts the burst, -1 to -4 does not, so later damage
        // cannot start it twice.
        if (oldValue > 0 && newValue <= 0) StartRoutine(Die());
        else if (_droppedMines.Count > 0)
        {
            // Only the first setup gets a new ore, so this fountain needs at least one.
            _onHitBlast.Setups[0].GivenItem = new(RandomMine(), 1);
            Blast(_onHitBlast);
        }
    }

    public void TestDie() => StartRoutine(Die());

    IEnumerator Die()
    {
        _aliveBody.SetActive(false);
        foreach (var part in _deadBodyParts)
        {
            part.sceneObject.SetActive(true);
            part.Velocity = Vector2.UnitY.Rotate(Chance.Range(-25, 25)) * PartSpeed;
        }
        if (_droppedMines.Count > 0)
        {
            // Each setup keeps its authored count and draws its own ore, so one burst can mix
            // several kinds.
            foreach (var setup in _onDiedBlast.Setups) setup.GivenItem = new(RandomMine(), setup.GivenItem.Count);
            Blast(_onDiedBlast);
        }
        // The killing hit still rotates the bug, so keep the blast upright.
        while (_onDiedBlast.IsBlasting)
        {
            _onDiedBlast.transform.Rotation = Quaternion.Identity;
            yield return Wait.Frame;
        }
        yield return Wait.Seconds(PartLifetime);
        // The parts end at scale zero, which is why OnEnter has to restore the scale as well as
        // the position.
        foreach (var part in _deadBodyParts) part.transform.ScaleTo(0, Chance.Range(0.35f, 0.55f));
    }

    ItemKeyProvider RandomMine() => _droppedMines[Chance.Range(0, _droppedMines.Count)];

    static void Blast(ItemBlast_Fountain fountain)
    {
        fountain.transform.Rotation = Quaternion.Identity;
        _ = fountain.StartBlast();
    }
}
