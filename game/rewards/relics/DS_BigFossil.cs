namespace Blastrix;

/// <summary>The parts of a fossil's cell.</summary>
public class DS_BigFossil : DataSet
{
    /// <summary>The minimum time between two hints about the required bomb, in seconds.</summary>
    public float DenyAnimationCooldown = 12;
    /// <summary>The bomb that can cut it.</summary>
    public ItemKeyProvider RequiredItem;
    /// <summary>The object that flies to the player.</summary>
    public SceneObject FossilBone;
    public QuickAnimComponent CollectAnimation;
    /// <summary>The collider for damage.</summary>
    public Collider FossilCollider;
    /// <summary>The sprite of the stone.</summary>
    public SpriteRenderer FossilBackgorund;
    public SceneObject StableSceneObject;
    /// <summary>Each child is a fragment with a body.</summary>
    public SceneObject UnStableSceneObject;
    public ACM_MiniMapDiscoveredContent MiniMapContent;
    public SpriteRenderer[] FossilBoneRenderers = [];

    /// <summary>The fragments and their original local positions.</summary>
    public Dictionary<Body, Vector3> BrokenPieces { get; } = [];

    protected override void OnInitializeInstanceData(IDataSetContext context)
    {
        base.OnInitializeInstanceData(context);
        foreach (var piece in UnStableSceneObject.transform.Children) BrokenPieces[piece.GetComponent<Body>()!] = piece.LocalPosition;
    }
}

public class MNF_BigFossil : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BigFossil> _bigFossil = new();

    public ItemKeyProvider RequiredItem => _bigFossil.DataSet!.RequiredItem;

    public override void OnInstallManifestData(IActor? actor) => _bigFossil.InstallField(actor);
}

/// <summary>Shows a fossil's age in labels.</summary>
public class ACM_FossilAgeText : ActorBehaviour
{
    [Authored] WorldText[] _texts = [];

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        var age = Actor.GetDataSet<DS_Destructible>().ItemKeyProvider.GetDataSet<DS_FossilItem>().FossilAge;
        foreach (var text in _texts) text.Text = age.FormatNumber(2) + "m";
    }
}
