namespace Blastrix.VideoAd;

/// <summary>A unit in the row of the bomb test, and the bomb that it fires.</summary>
public class AdBombTestVideoSetup : Component
{
    public Actor BlastrixActor;
    public ItemKeyProvider TestedBombKey;
    /// <summary>Whether the camera keeps following the unit while its bomb works.</summary>
    public bool CameraFollowActor;

    /// <summary>Names the object after the bomb.</summary>
    public void Rename() => sceneObject.name = "Setup_" + TestedBombKey.MinimizedKey.Replace("Bomb_", "");
}
