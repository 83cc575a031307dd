namespace Blastrix;

/// <summary>What a bomb item does for the unit that carries it: what a use spawns and costs, and what operates it.</summary>
public class DS_BlastrixUsableItem : DataSet
{
    /// <summary>The bomb itself.</summary>
    public SceneObject? UsedObject;
    /// <summary>Whether each use takes one out of the inventory.</summary>
    public bool ConsumeOnUse = true;
    /// <summary>Seconds on top of the unit's own cooldown.</summary>
    public float AdditionalCooldown;
    /// <summary>Whether holding the input can fire it again and again.</summary>
    public bool AllowAutoFireInputMode = true;
    /// <summary>The launcher that a unit gets while it carries the item.</summary>
    public SceneObject? ControllerModule;
    /// <summary>Whether the launcher moves with the unit's body or stays with the unit's own object.</summary>
    public bool SpawnControllerModuleIntoMovementTransform;
}
