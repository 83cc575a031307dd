using System.Buffers;
using System.Globalization;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Blastrix;

/// <summary>The details of a conversion. Only those that are set are sent.</summary>
public class DatahashEventProperties
{
    public string? currency;
    public float? value;
    public string? description;
    public string? transactionId;
    public string? level;
    public string? searchString;
    public string? status;
    public string? deliveryType;
    public int? subscriptionId;
    public List<DatahashProduct> products = [];
}

public class DatahashProduct(string sku, string name, int quantity, float price)
{
    public string category = "In-App-Purchase";
    public string sku = sku;
    public string name = name;
    public string skuType = "product";
    public int quantity = quantity;
    public float price = price;
    public string brand = "Quarrytail";
}

/// <summary>Writes a conversion as the JSON message that the service expects. The order of the keys is fixed.</summary>
static class DatahashMessage
{
    const string SentAt = "sentAt";

    public static string Write(string eventName, string eventId, string anonymousId, DatahashEventProperties? properties,
        DS_DatahashGlobal player)
    {
        var bytes = new ArrayBufferWriter<byte>();
        using (var json = new Utf8JsonWriter(bytes))
        {
            json.WriteStartObject();
            json.WriteString("channel", "app");
            WriteContext(json, player);
            json.WriteString("type", "track");
            json.WriteString("messageId", eventId);
            json.WriteString("originalTimestamp", TimeStamp());
            json.WriteString("anonymousId", anonymousId);
            json.WriteNumber("advertiserTrackingEnabled", player.AdvertiserTrackingEnabled);
            json.WriteNumber("applicationTrackingEnabled", player.ApplicationTrackingEnabled);
            WriteIfAny(json, "userId", player.UserId);
            json.WriteString("event", eventName);
            WriteProperties(json, properties ?? new());
            json.WriteStartObject("integrations");
            json.WriteBoolean("All", true);
            json.WriteEndObject();
            json.WriteString(SentAt, TimeStamp());
            json.WriteEndObject();
        }
        return Encoding.UTF8.GetString(bytes.WrittenSpan);
    }

    /// <summary>Returns a message that is sent again, with the current time.</summary>
    public static string Renew(string message)
    {
        var json = JsonNode.Parse(message)!;
        json[SentAt] = TimeStamp();
        return json.ToJsonString();
    }

    static void WriteContext(Utf8JsonWriter json, DS_DatahashGlobal player)
    {
        var device = Device.Facts;
        json.WriteStartObject("context");
        json.WriteStartObject("appInfo");
        json.WriteString("type", "android");
        json.WriteString("platform", "a2");
        json.WriteString("package_name", device.ApplicationId);
        json.WriteString("long_version", device.ApplicationVersion);
        json.WriteString("short_version", device.ApplicationVersion);
        json.WriteString("device_model", device.Model);
        json.WriteString("device_model_name", device.Model);
        json.WriteNumber("cpu_cores", device.ProcessorCount);
        json.WriteString("device_timezone", device.TimeZone.Id);
        json.WriteString("timezone_abbreviation", device.TimeZone.StandardName);
        json.WriteEndObject();

        json.WriteStartObject("os");
        json.WriteString("name", device.OperatingSystem);
        json.WriteString("os_version", device.OperatingSystem);
        json.WriteEndObject();

        json.WriteStartObject("screen");
        json.WriteNumber("width", device.ScreenSize.X);
        json.WriteNumber("height", device.ScreenSize.Y);
        json.WriteNumber("innerWidth", device.ScreenSize.X);
        json.WriteNumber("innerHeight", device.ScreenSize.Y);
        WriteFraction(json, "density", device.ScreenDensity);
        json.WriteEndObject();

        WriteIfAny(json, "ipAddress", player.IpAddress);
        WriteIfAny(json, "userAgent", player.UserAgent);
        json.WriteString("locale", device.Language);
        WriteUser(json, player);
        json.WriteEndObject();
    }

    static void WriteUser(Utf8JsonWriter json, DS_DatahashGlobal player)
    {
        ReadOnlySpan<(string Key, string Value)> all =
        [
            ("h_email", player.HashedEmail), ("h_phone", player.HashedPhone), ("h_first_name", player.HashedFirstName),
            ("h_last_name", player.HashedLastName),
            ("idfv", player.Idfv), ("mobile_ad_id", player.MobileAdId), ("external_id", player.ExternalId),
        ];
        var hasBegun = false;
        foreach (var (key, value) in all)
        {
            if (string.IsNullOrEmpty(value)) continue;
            if (!hasBegun) json.WriteStartObject("userparams");
            hasBegun = true;
            json.WriteString(key, value);
        }
        if (hasBegun) json.WriteEndObject();
    }

    static void WriteProperties(Utf8JsonWriter json, DatahashEventProperties properties)
    {
        json.WriteStartObject("properties");
        WriteIfAny(json, "currency", properties.currency);
        if (properties.value is { } value) WriteFraction(json, "value", value);
        WriteIfAny(json, "description", properties.description);
        WriteIfAny(json, "transaction_id", properties.transactionId);
        WriteIfAny(json, "level", properties.level);
        WriteIfAny(json, "search_string", properties.searchString);
        WriteIfAny(json, "status", properties.status);
        WriteIfAny(json, "delivery_type", properties.deliveryType);
        if (properties.subscriptionId is { } subscription) json.WriteNumber("subscription_id", subscription);
        if (properties.products.Count > 0)
        {
            json.WriteStartArray("products");
            foreach (var product in properties.products) WriteProduct(json, product);
            json.WriteEndArray();
        }
        json.WriteEndObject();
    }

    static void WriteProduct(Utf8JsonWriter json, DatahashProduct product)
    {
        json.WriteStartObject();
        WriteIfAny(json, "category", product.category);
        WriteIfAny(json, "sku", product.sku);
        WriteIfAny(json, "name", product.name);
        WriteIfAny(json, "sku_type", product.skuType);
        json.WriteNumber("quantity", product.quantity);
        WriteFraction(json, "price", product.price);
        WriteIfAny(json, "brand", product.brand);
        json.WriteEndObject();
    }

    static void WriteIfAny(Utf8JsonWriter json, string key, string? text)
    {
        if (!string.IsNullOrEmpty(text)) json.WriteString(key, text);
    }

    // The service expects numbers as doubles that are cut after the fourth decimal, not rounded: 4.99 is sent as 4.9899.
    static void WriteFraction(Utf8JsonWriter json, string key, float number)
    {
        var text = ((double)number).ToString("0.####################", CultureInfo.InvariantCulture);
        var point = text.IndexOf('.');
        json.WritePropertyName(key);
        json.WriteRawValue(point >= 0 && text.Length > point + 5 ? text[..(point + 5)] : text);
    }

    static string TimeStamp() => Clock.UtcTime.ToString("yyyy-MM-ddTHH:mm:ss.fff'Z'", CultureInfo.InvariantCulture);
}
