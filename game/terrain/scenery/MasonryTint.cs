namespace Blastrix;

/// <summary>Tints a grey sprite of masonry with the building colour of the surrounding stratum.</summary>
public class MasonryTint : Component
{
    protected override void WhenStarted()
    {
        if (GlobalDataSets.TryGetDataSet<DS_MapHollows>()?.GroundAt(transform.Position.XY()) is { } ground)
            GetComponent<SpriteRenderer>()!.Color = ground.Masonry;
    }
}
