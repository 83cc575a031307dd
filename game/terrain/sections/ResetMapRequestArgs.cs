namespace Blastrix;

/// <summary>A map begins anew, with whole ground and all that lies in it.</summary>
public readonly record struct ResetMapRequestArgs;
