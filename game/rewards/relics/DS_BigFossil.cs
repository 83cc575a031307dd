namespace Blastrix;

/// <summary>The parts of a fossil's cell.</summary>
public class DS_BigFossil : DataSet
{
    /// <summary>The least seconds between two requests for the bomb.</summary>
    public float DenyAnimationCooldown = 12;
    /// <summary>The bomb that cuts it.</summary>
    public ItemKeyProvider RequiredItem;
    /// <summary>What flies to the player.</summary>
    public SceneObject FossilBone;
    public QuickAnimComponent CollectAnimation;
    /// <summary>Takes the damage.</summary>
    public Collider FossilCollider;
    /// <summary>Shows the stone.</summary>
    public SpriteRenderer FossilBackgorund;
    public SceneObject StableSceneObject;
    /// <summary>Each child is a broken piece with a body.</summary>
    public SceneObject UnStableSceneObject;
    public ACM_MiniMapDiscoveredContent MiniMapContent;
    public SpriteRenderer[] FossilBoneRenderers = [];

    /// <summary>The pieces and their local positions before the collapse.</summary>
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

/// <summary>Writes a fossil's age on its labels.</summary>
public class ACM_FossilAgeText : ActorBehaviour
{
    [Authored] WorldText[] _texts = [];

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        var age = Actor.GetDataSet<DS_Destructible>().ItemKeyProvider.GetDataSet<DS_FossilItem>().FossilAge;
        foreach (var text in _texts) text.Text = age.FormatNumber(2) + " million";
    }
}
