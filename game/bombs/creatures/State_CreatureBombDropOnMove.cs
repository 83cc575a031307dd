namespace Blastrix;

/// <summary>Places a bomb each time the creature has moved a given distance.</summary>
public class State_CreatureBombDropOnMove : State_BombExplosionControlBase
{
    [Authored, Resolved] DSGetter<DS_BlastrixCreature> _creatureDataset = new();
    [Authored, Resolved] DSGetter<ISubBombSpawnerService> _subBombSpawnerService = new();
    [Authored] DSGetter<WormDataset> _wormDataset = new();
    /// <summary>The body part at which they are placed, from 0 behind the head to 1 at the tail.</summary>
    [Authored] float _bombPlacingPart;
    [Authored] bool _dropFromBody = true;
    [Authored] float _bombPlaceDisplacement;
    [Authored] bool _autoExplodeBombs;
    /// <summary>If true, links each bomb with the previous one.</summary>
    [Authored] bool _placingConnectedBombs;

    public DS_BlastrixCreature Creature => _creatureDataset.Required;
    public WormDataset WormData => _wormDataset.Required;

    protected override void OnGetData()
    {
        base.OnGetData();
        if (_dropFromBody) _wormDataset.GetDataSet(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Creature.PlacedUnExplodedBombs.Clear();
        UntilExit(Creature.RunWhileAlive(this, LayBombs(), FinishIfNot));
    }

    IEnumerator LayBombs()
    {
        var source = _dropFromBody ? WormData.PointAt(_bombPlacingPart) : Creature.Head;
        yield return Wait.Frame;
        var (last, travelled, lastBomb) = (source.Position.XY(), 0f, default(IActor));
        while (true)
        {
            travelled += Vector2.Distance(source.Position.XY(), last);
            last = source.Position.XY();
            if (travelled > _bombPlaceDisplacement) (travelled, lastBomb) = (0, Lay(source.Position, lastBomb));
            yield return Wait.Frame;
        }
    }

    IActor Lay(Vector3 position, IActor? previous)
    {
        var bomb = _subBombSpawnerService.Required.SpawnSubBomb(position, Quaternion.Identity, useStackedAttributes: true);
        bomb.sceneObject.SetActive(true);
        if (_placingConnectedBombs && previous is not null)
        {
            Link(bomb, previous);
            Link(previous, bomb);
        }
        if (_autoExplodeBombs) bomb.BeginIfNot();
        else Creature.PlacedUnExplodedBombs.Add(bomb);
        return bomb;
    }

    static void Link(IActor from, IActor to)
    {
        var links = from.GetDataSet<DS_ConnectedBomb>().ConnectedBombs;
        if (!links.Contains(to)) links.Add(to);
    }
}
