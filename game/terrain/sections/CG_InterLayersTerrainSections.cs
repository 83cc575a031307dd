namespace Blastrix;

/// <summary>Lets an event or a getter address the terrain section of the caller, through the nearest tile in its chain of users.</summary>
public struct CG_InterLayersTerrainSections() : IContextGetter
{
    /// <summary>The key of the actor group that contains the sections.</summary>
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
