namespace Norvane;

/// <summary>
/// Counts how often things happen. The name of an event consists of parts, from the general to the specific, joined with colons.
/// </summary>
public interface IDesignAnalytics
{
    void SendDesign(string name);
    void SendProgression(ProgressionStatus status, string progression);
    void SendAd(AdAction action, AdKind kind, string network, string placement);
    void SendPurchase(BusinessEvent purchase);
}

public enum ProgressionStatus { Start, Complete, Fail }
public enum AdAction { Request, Clicked, Show, FailedShow, RewardReceived }
public enum AdKind { Interstitial, RewardedVideo }

/// <summary>A purchase for real money.</summary>
/// <param name="Amount">In hundredths of the currency's unit.</param>
/// <param name="Receipt">
/// Proves the purchase to the analytics service. It must not be stored in plain text, and neither must the signature.
/// </param>
public readonly record struct BusinessEvent(
    string Currency, int Amount, string ItemType, string ItemId, string CartType, string Receipt, string Signature);
