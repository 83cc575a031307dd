namespace Blastrix;

/// <summary>Lets an event or a getter address the actor that a variable holds.</summary>
[Toolkit]
public class CG_ActorVariable : IContextGetter
{
    [Authored] DSVarGetter<Actor> _toggleableActor = new();

    public IDataSetContext? GetAddressMain(IDataSetContext context) => Find(context);
    public IEventContext? GetAddressEventContext(IEventContext context) => Find(context as IDataSetContext);

    Actor? Find(IDataSetContext? context) => _toggleableActor.TryGetDataSet(context) ? _toggleableActor.Value.OrNull() : null;
}

/// <summary>Addresses the unit's active skin.</summary>
[Toolkit]
public class CG_ActiveSkin : CG_ActorVariable;
