namespace Blastrix;

/// <summary>Gives a grey sprite of masonry the colour in which the stratum around it builds.</summary>
public class MasonryTint : Component
{
    protected override void WhenStarted()
    {
        if (GlobalDataSets.TryGetDataSet<DS_MapHollows>()?.GroundAt(transform.Position.XY()) is { } ground)
            GetComponent<SpriteRenderer>()!.Color = ground.Masonry;
    }
}
