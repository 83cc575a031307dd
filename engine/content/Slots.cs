using System.Globalization;

namespace Engine;

/// <summary>
/// Allows a feature to add items to the lists of a shared object from its own file: <c>{ "slot": "MenuTabs" }</c> in a list is replaced by
/// everything that <c>"joins"</c> files add to it, in the order of their places.
/// </summary>
static class Slots
{
    readonly record struct Member(int Place, ContentNode Item)
    {
        public string Name => (Item.Member("name") ?? Item.Member("blueprint") ?? Item.Member("type") ?? Item).ToString().Trim('"');
    }

    static readonly Dictionary<string, List<Member>> _members = [];

    /// <summary>The slots of the lists that were read, each with the list's position.</summary>
    static readonly Dictionary<string, ContentPlace> _lists = [];

    static Slots() => Statics.OnReset(() =>
    {
        _members.Clear();
        _lists.Clear();
    });

    /// <summary>Adds the items that a file gives to the slot of that name.</summary>
    public static void Join(string slot, ContentNode items)
    {
        if (items.Kind != NodeKind.Record)
            throw items.Wrong($"Expected the items of slot \"{slot}\" by their places, as in {{ \"20\": … }}, found {items}.");
        if (!_members.TryGetValue(slot, out var joined)) _members[slot] = joined = [];
        foreach (var (place, item) in items.Members)
        {
            if (!int.TryParse(place, CultureInfo.InvariantCulture, out var number))
                throw item.Wrong($"The place \"{place}\" in slot \"{slot}\" is not a whole number.");
            joined.Add(new(number, item));
        }
    }

    /// <summary>Returns the items of a list, with those that joined it instead of its slots.</summary>
    public static ReadOnlySpan<ContentNode> ItemsOf(ContentNode list)
    {
        var items = list.AsSpan();
        if (!list.HasSlots) return items;

        var all = new List<ContentNode>();
        foreach (var item in items)
        {
            if (item.SlotName is not { } slot) all.Add(item);
            else
            {
                _lists.TryAdd(slot, item.Place);
                all.AddRange(MembersOf(slot).Select(member => member.Item));
            }
        }
        return all.ToArray();
    }

    static IEnumerable<Member> MembersOf(string slot) =>
        _members.GetValueOrDefault(slot, []).OrderBy(member => member.Place).ThenBy(member => member.Name, StringComparer.Ordinal);

    /// <summary>Returns a line for each slot of the loaded content and for each of its items.</summary>
    public static IEnumerable<string> Describe()
    {
        foreach (var (slot, list) in _lists.OrderBy(slot => slot.Value.ToString(), StringComparer.Ordinal))
        {
            yield return $"{slot}, in {list}";
            foreach (var member in MembersOf(slot)) yield return $"{member.Place,8}  {member.Name,-44} {member.Item.Place}";
        }
    }

    /// <summary>Reports items for a slot that no loaded list has.</summary>
    sealed class UnknownSlotRule : IContentRule
    {
        public IEnumerable<string> Faults() => [];

        public IEnumerable<string> Omissions() =>
            from slot in _members
            where !_lists.ContainsKey(slot.Key)
            from member in slot.Value
            select member.Item.Wrong($"No list has a slot \"{slot.Key}\".{Spelling.Hint(slot.Key, _lists.Keys)}").Message;
    }
}
