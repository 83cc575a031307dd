using System.Text.Json;
using System.Text.Json.Serialization;

namespace Blastrix;

/// <summary>Describes one granted item of an order.</summary>
public class IAPCompleteArgs
{
    public Order Order;
    public Product Product;
    public IAPReceipt? ReceiptClass;
    public IAPAndroidPayload? AndroidPayload;
    public ItemKeyProvider PurchaseCompletedItemKey;
    public int Quantity = 1;
    /// <summary>Null for a restored purchase.</summary>
    public string? Placement;
    /// <summary>The product's given items, not multiplied by the quantity.</summary>
    public ItemKeyProviderCountPackArray GivenItems = [];
    public bool IsSubscription;
    string? _receipt;

    /// <summary>Setting it parses the receipt and its payload. A part that cannot be parsed is logged and left null.</summary>
    public string? Receipt
    {
        get => _receipt;
        set
        {
            (_receipt, ReceiptClass, AndroidPayload) = (value, null, null);
            if (string.IsNullOrEmpty(value)) return;
            try
            {
                ReceiptClass = JsonSerializer.Deserialize(value, ReceiptJson.Default.IAPReceipt);
                AndroidPayload = JsonSerializer.Deserialize(ReceiptClass?.Payload ?? "", ReceiptJson.Default.IAPAndroidPayload);
            }
            catch (JsonException error) { Log.Exception(error); }
        }
    }
}

public class IAPReceipt(string store, string transactionID, string payload)
{
    public IAPReceipt() : this("", "", "") { }

    public string Store { get; set; } = store;
    public string TransactionID { get; set; } = transactionID;
    /// <summary>An <see cref="IAPAndroidPayload"/> as JSON.</summary>
    public string Payload { get; set; } = payload;

    public string ToJson() => JsonSerializer.Serialize(this, ReceiptJson.Default.IAPReceipt);
}

/// <summary>The store's own details of an order.</summary>
public class IAPAndroidPayload(string json, string signature)
{
    Dictionary<string, object>? _jsonDictionary;

    public IAPAndroidPayload() : this("", "") { }

    public string Json { get; set; } = json;
    public string Signature { get; set; } = signature;

    /// <summary><see cref="Json"/> by member, parsed on first use; empty if it cannot be parsed.</summary>
    [JsonIgnore]
    public Dictionary<string, object> JsonDictionary { get => _jsonDictionary ??= Parse(); set => _jsonDictionary = value; }

    public string ToJson() => JsonSerializer.Serialize(this, ReceiptJson.Default.IAPAndroidPayload);

    Dictionary<string, object> Parse()
    {
        JsonException? cause = null;
        try
        {
            if (JsonSerializer.Deserialize(Json ?? "", ReceiptJson.Default.DictionaryStringObject) is { } members) return members;
        }
        catch (JsonException error) { cause = error; }
        Log.Exception(new InvalidDataException("Failed to deserialize IAP Android Payload Json to Dictionary, Json: " + Json, cause));
        return [];
    }
}

[JsonSourceGenerationOptions(PropertyNameCaseInsensitive = true)]
[JsonSerializable(typeof(IAPReceipt)), JsonSerializable(typeof(IAPAndroidPayload)), JsonSerializable(typeof(Dictionary<string, object>))]
partial class ReceiptJson : JsonSerializerContext;
