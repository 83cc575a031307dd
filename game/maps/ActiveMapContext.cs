namespace Blastrix;

/// <summary>Addresses a getter to the active map. It does not serve events.</summary>
public struct ActiveMapContext : IContextGetter
{
    public readonly IDataSetContext? GetAddressMain(IDataSetContext context) => DS_MapLoad.GlobalSingle.ActiveMapContext;
    public readonly IEventContext? GetAddressEventContext(IEventContext context) => null;
}
