/*
 * Answers a spawn event while the state is active: it takes a bomb from the pool, prepares it,
 * starts it and hands its object back to the sender.
 */
namespace Blastrix;

/// <summary>Spawns a bomb for the sender of an event, with the unit as its user, and returns its object.</summary>
[Toolkit]
public class BombSpawnOnEventState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Blastrix> _playerBombDataSet = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] ReturnEventField<BombSpawnInfo, SceneObject> _spawnBombEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _spawnBombEvent.Register(Actor, Spawn);
        UntilExit(() => _spawnBombEvent.Unregister(Actor, Spawn));
    }

    SceneObject Spawn(BombSpawnInfo info)
    {
        var unit = _playerBombDataSet.Required;
        var bomb = Actor.GOPool!.Retrieve(info.BombBlueprint)!.GetComponent<Actor>()!;
        bomb.sceneObject.SetActive(true);
        bomb.MovementTransform.Position = info.SpawnedPosition;
        // The order matters: the user is set before initialization, and the pressure resistance
        // before the bomb begins, so each is in place when the next step runs.
        bomb.UserActor = unit.Actor;
        bomb.InitializeIfNot();
        if (info.SetAsActiveBomb) unit.ActiveUsableInstance = bomb;
        bomb.GetDataSet<DS_Bomb>().SetPressureResistanceIfHasOwnProperties(info.PressureResistance);
        bomb.BeginIfNot();
        return bomb.sceneObject;
    }
}
