/*
 * Turns an authored address into an actor or data-set context, starting from the one the caller
 * passes in. The address structs switch on their authored address type, read just the fields that
 * type needs, and leave walks along relations to ContextWalk. NorqTagChecker then tests the actor
 * it reaches for a tag.
 */
namespace Norvane;

static class ContextWalk
{
    public static IActor? RelativeOf(IDataSetContext context, AssetRelationStack path) =>
        context.GetDataSet<RelationDataSet>().GetRelativeAtAddress(path.Stack);

    /// <summary>
    /// A failed walk is logged, not thrown, so callers get whatever the lookup left in user and
    /// must allow for null.
    /// </summary>
    public static IActor? UserAtDepth(IActor actor, int depth)
    {
        if (!HMainExtension.GetUserAtDepth(actor, depth, out var user, out _)) Log.Error("Depth not found!");
        return user;
    }
}

/// <summary>An authored address that finds an actor relative to another actor.</summary>
public struct ContextAddress()
{
    [Authored("address")] DataSetAddressType _addressType;
    [Authored] AssetRelationStack? _relationStack;
    [Authored("group")] GenericKey? _groupTag;
    [Authored] int _userDepth;
    [Authored] IContextGetter? _contextGetter;

    /// <summary>
    /// The GlobalTag arm needs a group with at least one member, and the ContextGetter arm gives
    /// null when the context found is not an actor.
    /// </summary>
    public readonly IActor? GetAddressMain(IActor selfMain) => _addressType switch
    {
        DataSetAddressType.ContextUser => selfMain.UserActor,
        DataSetAddressType.ContextRelative => ContextWalk.RelativeOf(selfMain, _relationStack!),
        DataSetAddressType.ContextUserRelative => ContextWalk.RelativeOf(selfMain.UserActor!, _relationStack!),
        DataSetAddressType.UserOfUser => ContextWalk.UserAtDepth(selfMain, _userDepth),
        DataSetAddressType.FinalUser => selfMain.FinalUser,
        DataSetAddressType.GlobalTag => GetGlobalList(_groupTag!.ID)![0],
        DataSetAddressType.FinalUserRelative => ContextWalk.RelativeOf(selfMain.FinalUser, _relationStack!),
        DataSetAddressType.ContextGetter => _contextGetter!.GetAddressMain(selfMain) as IActor,
        _ => selfMain,
    };

    public static List<IActor>? GetGlobalList(string id) => ActorUtility.GetGlobalList(id);
}

/// <summary>An authored address that finds a data-set context relative to another one.</summary>
public struct DSContextAddress()
{
    [Authored("address")] DataSetAddressType _addressType;
    [Authored] AssetRelationStack? _relationStack;
    [Authored("group")] GenericKey? _groupTag;
    [Authored] int _userDepth;
    /// <summary>
    /// By default this looks for an unkeyed variable on the context itself. The initialiser runs
    /// for new DSContextAddress() but not for default, which leaves the field null.
    /// </summary>
    [Authored] DSVarGetter<IActor> _actorVariable = new();
    [Authored] ActorKeyStack? _actorKeyStack;
    [Authored] IContextGetter? _contextGetter;

    /// <summary>
    /// The arms that cast need selfMain to be an actor and throw otherwise. ActorVariableStack can
    /// stop early: with three keys and the second missing, it returns the actor found by the first.
    /// </summary>
    public readonly IDataSetContext? GetAddressMain(IDataSetContext selfMain) => _addressType switch
    {
        DataSetAddressType.ContextUser => selfMain.UserContext,
        DataSetAddressType.ContextRelative => ContextWalk.RelativeOf(selfMain, _relationStack!),
        DataSetAddressType.ContextUserRelative => ContextWalk.RelativeOf(selfMain.UserContext!, _relationStack!),
        DataSetAddressType.UserOfUser => ContextWalk.UserAtDepth((IActor)selfMain, _userDepth),
        DataSetAddressType.FinalUser => ((IActor)selfMain).FinalUser,
        DataSetAddressType.GlobalTag => GetGlobalList(_groupTag!.ID)![0],
        DataSetAddressType.FinalUserRelative => ContextWalk.RelativeOf(((IActor)selfMain).FinalUser, _relationStack!),
        DataSetAddressType.ActorVariable => _actorVariable.GetDataSet(selfMain)!.Value,
        DataSetAddressType.ActorVariableStack => _actorKeyStack!.GetStackActor(selfMain),
        DataSetAddressType.ContextGetter => _contextGetter!.GetAddressMain(selfMain),
        _ => selfMain,
    };

    public static List<IActor>? GetGlobalList(string id) => ActorUtility.GetGlobalList(id);
}

public enum AddressType
{
    /// <summary>
    /// The numbers differ from DataSetAddressType: 4 is FinalUser here but Global there, so a cast
    /// between the two changes the meaning.
    /// </summary>
    Context = 0, ContextUser = 1, ContextRelative = 2, ContextUserRelative = 3, FinalUser = 4, Global = 5, Transient = 6
}

/// <summary>Checks whether an addressed actor has a tag.</summary>
public struct NorqTagChecker
{
    [Authored("tag")] GenericKey _checkedTag;
    [Authored("address")] AddressType _addressType;
    [Authored] AssetRelationStack? _relationStack;

    /// <summary>
    /// The address must lead to an ITagOwner; null or another type throws instead of returning
    /// false.
    /// </summary>
    public readonly bool ContainsTag(IActor selfMain) => ((ITagOwner)GetAddressMain(selfMain)!).ContainsTag(_checkedTag.ID);

    /// <summary>
    /// Global and Transient have no arm here, so they yield selfMain, as Context does.
    /// </summary>
    public readonly IActor? GetAddressMain(IActor selfMain) => _addressType switch
    {
        AddressType.ContextUser => selfMain.UserActor,
        AddressType.ContextRelative => ContextWalk.RelativeOf(selfMain, _relationStack!),
        AddressType.ContextUserRelative => ContextWalk.RelativeOf(selfMain.UserActor!, _relationStack!),
        AddressType.FinalUser => selfMain.FinalUser,
        _ => selfMain,
    };
}
