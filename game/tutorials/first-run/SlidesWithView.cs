namespace Blastrix;

/// <summary>Keeps a sign in the middle of the screen, so that one sign is enough for the whole width of the map.</summary>
public class SlidesWithView : Component
{
    protected override void WhenLateTicked()
    {
        if (GlobalDataSets.GetDataSet<EnCameraDataset>().GamePlayCamera is { } camera)
            transform.Position = transform.Position with { X = camera.transform.Position.X };
    }
}
