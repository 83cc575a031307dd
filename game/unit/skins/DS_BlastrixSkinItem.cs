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
    /// <summary>Whether it is found broken, and cannot be worn until it is fixed.</summary>
    public bool FixRequired;
    /// <summary>The bonuses of the unit that wears it.</summary>
    public AttributeModificationTarget[] ExtraAttributes = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        foreach (var bonus in ExtraAttributes) bonus.ModifierName = "Blastrix";
    }
}
