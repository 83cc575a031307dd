namespace Blastrix;

/// <summary>How a unit uses a bomb item: what it spawns and costs, and its launcher.</summary>
public class DS_BlastrixUsableItem : DataSet
{
    /// <summary>The bomb itself.</summary>
    public SceneObject? UsedObject;
    /// <summary>If true, each use takes one from the inventory.</summary>
    public bool ConsumeOnUse = true;
    /// <summary>Seconds in addition to the unit's own cooldown.</summary>
    public float AdditionalCooldown;
    /// <summary>If true, holding the input can fire it repeatedly.</summary>
    public bool AllowAutoFireInputMode = true;
    /// <summary>The launcher that a unit has while it carries the item.</summary>
    public SceneObject? ControllerModule;
    /// <summary>If true, the launcher moves with the unit's body; otherwise it stays with the unit's own object.</summary>
    public bool SpawnControllerModuleIntoMovementTransform;
}
