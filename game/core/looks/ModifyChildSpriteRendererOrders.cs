namespace Blastrix;

/// <summary>Moves all sprites below its object to other sorting orders.</summary>
[Toolkit]
public class ModifyChildSpriteRendererOrders : Component
{
    public void IncreaseAllChildSpriteRendererOrders(int orderIncrease, bool includeParticleSystems)
    {
        foreach (var renderer in GetComponentsInChildren<Renderer>(includeInactive: true))
            if (renderer is SpriteRenderer || includeParticleSystems && renderer is ParticleSystem) renderer.SortingOrder += orderIncrease;
    }
}
