namespace Blastrix;

/// <summary>Asks for an ad to be shown or hidden.</summary>
public struct AdRequestArgs
{
    public bool OverrideAdUnit;
    public string? OverridingAdUnitID;
    /// <summary>Where in the game the ad is wanted.</summary>
    public string? Placement;
    public string? RequestTag;
    public Dictionary<string, string>? ParameterDictionary;
}

/// <summary>What became of an ad.</summary>
public struct AdEventArgs
{
    public string? AdUnitID;
    public string? Placement;
    public string? RequestTag;
    /// <summary>Why it could not be shown; else 0.</summary>
    public int ErrorCode;
    public string? Network;
}
