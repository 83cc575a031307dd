namespace Blastrix;

/// <summary>Addresses an event or a getter to the actor that a variable holds.</summary>
public class CG_ActorVariable : IContextGetter
{
    [Authored] DSVarGetter<Actor> _toggleableActor = new();

    public IDataSetContext? GetAddressMain(IDataSetContext context) => Find(context);
    public IEventContext? GetAddressEventContext(IEventContext context) => Find(context as IDataSetContext);

    Actor? Find(IDataSetContext? context) => _toggleableActor.TryGetDataSet(context) ? _toggleableActor.Value.OrNull() : null;
}

/// <summary>The same for the variable that holds a unit's active skin.</summary>
public class CG_ActiveSkin : CG_ActorVariable;
