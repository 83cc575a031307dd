namespace Blastrix;

/// <summary>Lets a bomb throw out smaller ones.</summary>
public interface ISubBombSpawnerService
{
    /// <summary>
    /// A new bomb that belongs to this one, not yet begun. With stacked attributes it has the numbers of the next generation,
    /// otherwise those that this bomb gives to all.
    /// </summary>
    IActor SpawnSubBomb(SceneObject blueprint, Vector3 position, Quaternion rotation, bool useStackedAttributes);

    /// <summary>The same with the blueprint that the bomb names.</summary>
    IActor SpawnSubBomb(Vector3 position, Quaternion rotation, bool useStackedAttributes);
}
