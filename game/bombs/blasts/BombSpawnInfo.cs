namespace Blastrix;

/// <summary>A request to spawn a bomb.</summary>
/// <param name="SetAsActiveBomb">If true, the unit cannot throw another bomb until this one has finished.</param>
public record struct BombSpawnInfo(SceneObject BombBlueprint, Vector3 SpawnedPosition, bool SetAsActiveBomb, float PressureResistance)
{
    public BombSpawnInfo(SceneObject bombBlueprint, IActor spawningActor, bool setAsActiveBomb, float pressureResistance)
        : this(bombBlueprint, spawningActor.MovementTransform.Position, setAsActiveBomb, pressureResistance) { }
}
