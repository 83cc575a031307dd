using System.Text.Json.Nodes;

namespace Norvane;

/// <summary>An item and its count, for rewards in remote values: <c>{"Item": "Coin", "Count": 50}</c>.</summary>
public class RemoteReadyItemCount : IJSONNodeSerializable
{
    /// <summary>Null if this version of the game does not have the item.</summary>
    public ItemKeyProvider? ItemKey;
    public int Count;

    public JsonNode GetJson() => new JsonObject { ["Item"] = ItemKey?.MinimizedKey, ["Count"] = Count };

    public void ReadJson(JsonNode? jsonNode)
    {
        var name = jsonNode.Member("Item")?.ToString() ?? "";
        if (!InventoryRepresentationKeeper.GlobalSingle.KnownItemMinimizedKeys.TryGetValue(name, out ItemKey))
            Log.Warning($"The remote values name an unknown item: \"{name}\"");
        Count = jsonNode.Member("Count").AsInt();
    }
}

/// <summary>A list of rewards. Unknown items are skipped when it is read.</summary>
public class RemoteReadyItemCountList : List<RemoteReadyItemCount>, IJSONNodeSerializable
{
    public RemoteReadyItemCountList() { }
    public RemoteReadyItemCountList(IEnumerable<RemoteReadyItemCount> items) : base(items) { }

    public JsonNode GetJson() => RemoteConfigListUtility.ConvertToJSONNode(this);

    public void ReadJson(JsonNode? jsonNode)
    {
        Clear();
        AddRange(RemoteConfigListUtility.ConvertFromJSONNodeEnumerable<RemoteReadyItemCount>(jsonNode)
            .Where(item => item.ItemKey is not null));
    }
}
