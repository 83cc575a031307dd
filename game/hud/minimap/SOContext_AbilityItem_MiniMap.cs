namespace Blastrix;

/// <summary>The minimap as an item. It has a lock, but no levels.</summary>
public class SOContext_AbilityItem_MiniMap : SOContext_AbilityItemBase<AbilityBaseProperty>;
