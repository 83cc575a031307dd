namespace Norvane;

/// <summary>Records what players do after they have come from an advertisement, as far as they have agreed.</summary>
public interface IAttribution
{
    void Track(AttributionEvent happening);
    void TrackSubscription(SubscriptionEvent subscription);
    void TrackAdRevenue(AdRevenueEvent revenue);
}

/// <param name="Token">The ID that the event has in the attribution service.</param>
public sealed record AttributionEvent(string Token)
{
    public double? Revenue { get; init; }
    public string? Currency { get; init; }
    public string? TransactionId { get; init; }
    public (string Name, string Value)[] Parameters { get; init; } = [];
}

/// <param name="PurchaseToken">
/// Proves the purchase to the service. It must not be stored in plain text, and neither must the signature.
/// </param>
public readonly record struct SubscriptionEvent(
    string Price, string Currency, string ProductId, string OrderId, string Signature, string PurchaseToken);

public readonly record struct AdRevenueEvent(string Source, double Revenue, string Currency, string Network, string Unit, string Placement);
