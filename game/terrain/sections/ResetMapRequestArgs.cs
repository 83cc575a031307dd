namespace Blastrix;

/// <summary>Requests a reset of the map: intact ground, with all objects in it.</summary>
public readonly record struct ResetMapRequestArgs;
