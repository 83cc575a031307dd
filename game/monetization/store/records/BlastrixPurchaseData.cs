using System.Globalization;
using System.Reflection;

namespace Blastrix;

/// <summary>A completed purchase, with the player's progress at that time. Most numbers are rounded to ranges.</summary>
[Serializable]
public class BlastrixPurchaseData
{
    /// <summary>Empty in records from the cloud, where the ID is the key.</summary>
    public string TransactionID = "";
    public string ProductKey = "";
    /// <summary>The local price times 100.</summary>
    public int PriceAmount;
    public string ProductID = "";
    public string CurrencyCode = "";
    /// <summary>In UTC, as 2026-03-11T12:00:00.0000000Z.</summary>
    public string PurchaseDateString = "";
    public string Platform = "";
    /// <summary>The place in the game where the purchase was started.</summary>
    public string Placement = "";
    public int SessionCount;
    public int PlayTime;
    /// <summary>Days since the first launch.</summary>
    public int Day;
    public int PlayerLevel;
    /// <summary>The number of runs.</summary>
    public int Level;
    public string Map = "";
    public int MaxDepthInMap;
    public int TotalPurchaseCount;
    public int ConsumableCount;
    public int NonConsumableCount;
    public string SubscriptionStatus = "";
    public bool IsFirstPurchase;
    public int RewardedWatchCount;
    public int InterstitialWatchCount;
    public int TicketUsageCount;
    public int PowerUpgradeLevel;
    public int CountUpgradeLevel;
    public int CargoUpgradeLevel;
    public int OwnedCoinCount;
    public int OwnedTicketCount;
    public int CurrentRebaseCountWithoutPowerUpgrade;
    public int MaxRebaseCountWithoutPowerUpgrade;
    public int CurrentRebaseCountAfterLimitWithoutPowerUpgrade;
    public int MaxRebaseCountAfterLimitWithoutPowerUpgrade;
    public int MaxOfBombUpgrades;
    public int TotalBombUpgradeLevel;
    public int AverageBombUpgradeLevel;
    public string ReceiptPayload = "";
    public string Version = "";

    /// <summary>All fields except for the ID, with their names in the cloud.</summary>
    static readonly (FieldInfo Field, string Name)[] _cloudFields =
    [
        .. typeof(BlastrixPurchaseData).GetFields(BindingFlags.Instance | BindingFlags.Public)
            .Where(field => field.Name != nameof(TransactionID))
            .OrderBy(field => field.MetadataToken)
            .Select(field => (field, field.Name == nameof(PurchaseDateString) ? "PurchaseDate" : field.Name)),
    ];

    public Dictionary<string, object?> ToCloud() => _cloudFields.ToDictionary(entry => entry.Name, entry => entry.Field.GetValue(this));

    /// <summary>Reads the values of the dictionary. Fields that are missing or invalid keep their value.</summary>
    public void ParseDictionary(Dictionary<string, object?>? map)
    {
        if (map is null) return;
        foreach (var (field, name) in _cloudFields)
            field.SetValue(this, field.GetValue(this) switch
            {
                int number => ParseInt(map, name, number),
                bool flag => ParseBool(map, name, flag),
                var text => ParseString(map, name, (string)text!),
            });
    }

    public static string ParseString(Dictionary<string, object?> map, string key, string defaultValue) =>
        map.GetValueOrDefault(key) is { } value ? Convert.ToString(value, CultureInfo.InvariantCulture)! : defaultValue;

    public static int ParseInt(Dictionary<string, object?> map, string key, int defaultValue) =>
        int.TryParse(ParseString(map, key, ""), CultureInfo.InvariantCulture, out var number) ? number : defaultValue;

    /// <summary>Accepts true and false in any case, and numbers, where only 1 is true.</summary>
    public static bool ParseBool(Dictionary<string, object?> map, string key, bool defaultValue)
    {
        var text = ParseString(map, key, "");
        if (bool.TryParse(text, out var flag)) return flag;
        return int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number == 1 : defaultValue;
    }
}
