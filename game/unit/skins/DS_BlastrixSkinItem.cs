namespace Blastrix;

/// <summary>The item data of one skin.</summary>
public class DS_BlastrixSkinItem : DataSet
{
    /// <summary>Its body in the world.</summary>
    public SceneObject? UsableBlueprint;
    public SceneObject? UIModel;
    /// <summary>Its card in the unit panel.</summary>
    public LoadableReferenceHandlerSceneObject SelectDisplayBlueprint = new();
    public LoadableReferenceHandlerVideoClip VideoClip = new();
    public float CircleColliderRadius = 0.2f;
    /// <summary>If true, it is broken when it is found, and has to be repaired before it can be selected.</summary>
    public bool FixRequired;
    /// <summary>Bonuses for the unit that has this skin.</summary>
    public AttributeModificationTarget[] ExtraAttributes = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        foreach (var bonus in ExtraAttributes) bonus.ModifierName = "Blastrix";
    }
}
