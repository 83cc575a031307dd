namespace Blastrix;

/// <summary>Lets a getter address the active map. Cannot be used for events.</summary>
public struct ActiveMapContext : IContextGetter
{
    public readonly IDataSetContext? GetAddressMain(IDataSetContext context) => DS_MapLoad.GlobalSingle.ActiveMapContext;
    public readonly IEventContext? GetAddressEventContext(IEventContext context) => null;
}
