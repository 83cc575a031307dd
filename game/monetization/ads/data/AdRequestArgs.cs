namespace Blastrix;

/// <summary>A request to show or hide an ad.</summary>
public struct AdRequestArgs
{
    public bool OverrideAdUnit;
    public string? OverridingAdUnitID;
    /// <summary>The place in the game that requests the ad.</summary>
    public string? Placement;
    public string? RequestTag;
    public Dictionary<string, string>? ParameterDictionary;
}

/// <summary>The result of an ad.</summary>
public struct AdEventArgs
{
    public string? AdUnitID;
    public string? Placement;
    public string? RequestTag;
    /// <summary>The reason why it could not be shown; 0 if it was.</summary>
    public int ErrorCode;
    public string? Network;
}
