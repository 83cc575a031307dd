namespace Blastrix;

/// <summary>A bomb that one state asks another to spawn.</summary>
/// <param name="SetAsActiveBomb">Whether the unit counts as busy with it.</param>
public record struct BombSpawnInfo(SceneObject BombBlueprint, Vector3 SpawnedPosition, bool SetAsActiveBomb, float PressureResistance)
{
    public BombSpawnInfo(SceneObject bombBlueprint, IActor spawningActor, bool setAsActiveBomb, float pressureResistance)
        : this(bombBlueprint, spawningActor.MovementTransform.Position, setAsActiveBomb, pressureResistance) { }
}
