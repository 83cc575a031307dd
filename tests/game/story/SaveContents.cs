using System.Text.Json;
using System.Text.RegularExpressions;

namespace Blastrix.Tests;

/// <summary>A complete save as a table of its values by path, as in <c>Default.save/Global-InventoryData/Dictionary/Coin</c>.</summary>
static partial class SaveContents
{
    public static Dictionary<string, string> InFolder(string folder) => Of(new(folder));

    /// <summary>Returns what the game would save now: all loaded data, and the rest from the files.</summary>
    public static Dictionary<string, string> OfRunningGame()
    {
        SaveStore.Local.Flush();
        var copy = new SaveStore(SaveStore.Local.Folder);
        // In memory only.
        foreach (var data in SaveServiceRegistery.RegisteredPersistentData) copy.Save(data.SaveKey, data.SavePath + ".save", data);
        return Of(copy);
    }

    /// <summary>Describes each saved value that is missing or different, except for those that each start changes.</summary>
    public static List<string> Changes(Dictionary<string, string> before, Dictionary<string, string> after) =>
    [
        .. from value in before
           where after.GetValueOrDefault(value.Key) != value.Value && !ChangedByAStart().IsMatch(value.Key)
           select $"{value.Key}: {value.Value} became {after.GetValueOrDefault(value.Key, "nothing")}",
    ];

    [GeneratedRegex("""
        /isDirty$
        # Time goes on.
        | /SaveDate$ | [lL]astLaunchTime/value$ | /applicationOpenCount/value$ | /totalApplicationPlayDuration/value$ | /EnergyRefillStartTime$
        # When something last changed on this computer, which a start does to all that it restocks or counts.
        | /localDatasetUpdateDates/
        # A start ends at the base, which restocks the default bombs and the cells.
        | =Bomb,ItemTypeCount=Default$ | /Bomb_Default$ | FuelCell$ | /remainingEnergy$
        # The depth of an interrupted run counts at the next start, which then reports that it has been reached.
        | /DepthOfOpenRun$ | /maxDepth$ | Depth\d\dSent$
        # A mission that was met before its section was open opens that at the next start.
        | MissionSectionPersistent/isUnlocked/value$
        # A story mission of the interrupted run raises the health at the base.
        | =Attribute,ItemTypeCount=Health$ | /Attribute_Health$
        # The golden sonar's ore is moved out of the hollows when it first wakes, which can be at a start.
        | /GoldenWaveOre-.*/(Positions|Healths)/
        # A badge whose mission was met in the interrupted run is awarded, and may bring a title and pocket money.
        | /(?i:selectedBadgeId|selectedTitleIndex|currentTitleIndex)(/value)?$ | PocketMoney$
        # About half of the made-up players select a new avatar.
        | /FakePlayerSampleCache/\d+/avatarBlastrixIndex$
        # The rivals of a challenge go on, and its pot with them.
        | /currentChallenge/Bots/ | /MoneyStackSinceChallengeStart$
        # An upload that was still waiting is made now.
        | /Global-DS_GameCloudSyncPersistent/ | /cloudDatasetUpdateDates/
        # A step that the player has reached within a second before the end is reported by the next start.
        | AnalyticsGlobalPersistent/\w+Sent$
        # The events that the player has never entered begin anew.
        | /EvaluatedEvents/
        # The base shows notices that were still due.
        | /Is(Mission|Map|IAPMarket)OpenedShown/value$
        """, RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex ChangedByAStart();

    static Dictionary<string, string> Of(SaveStore store)
    {
        var values = new Dictionary<string, string>();
        foreach (var file in store.FilesEndingIn(".save"))
            foreach (var key in store.KeysOf(file))
                if (store.TryGet(key, file, out var entry))
                {
                    using var json = JsonDocument.Parse(entry.Json);
                    Add($"{file}/{key}", json.RootElement);
                }
        return values;

        void Add(string path, JsonElement node)
        {
            if (node.ValueKind == JsonValueKind.Object)
                foreach (var member in node.EnumerateObject()) Add($"{path}/{member.Name}", member.Value);
            else if (node.ValueKind != JsonValueKind.Array) values[path] = node.GetRawText();
            else
                // Dictionaries are saved as lists of pairs. In a list of names, the order does not matter.
                foreach (var (index, item) in node.EnumerateArray().Index())
                    if (item.ValueKind == JsonValueKind.Array && item.GetArrayLength() == 2) Add($"{path}/{item[0]}", item[1]);
                    else Add(item.ValueKind == JsonValueKind.String ? $"{path}/{item}" : $"{path}/{index}", item);
        }
    }
}
