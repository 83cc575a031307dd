namespace Blastrix;

/// <summary>Addresses an event or a getter to the section of the nearest tile among the caller's users.</summary>
public struct CG_InterLayersTerrainSections() : IContextGetter
{
    /// <summary>Names the actor group of the sections.</summary>
    public GenericKey TerrainSectionKey;

    public readonly IDataSetContext? GetAddressMain(IDataSetContext context) => SectionOf(context as IActor);
    public readonly IEventContext? GetAddressEventContext(IEventContext context) => SectionOf(context as IActor);

    readonly IActor? SectionOf(IActor? actor)
    {
        var sections = ActorUtility.GetOrCreateActorGroupList(TerrainSectionKey.ID).MainList;
        if (TileOf(actor) is not Actor tile) return null;
        foreach (var section in sections)
            if (section.GetDataSet<DS_TerrainSection>().TerrainCellPacks.Contains(tile)) return section;
        return null;
    }

    static IActor? TileOf(IActor? actor)
    {
        var user = actor?.UserActor ?? actor;
        while (user is not null && !user.TryGetDataSet<DS_TerrainTile>(out _)) user = user.UserActor == user ? null : user.UserActor;
        return user;
    }
}
