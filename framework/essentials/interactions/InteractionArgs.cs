namespace Norvane;

/// <summary>Describes an action of one actor on another: who has done it, where it came from, the target, and the tool.</summary>
public record struct InteractionArgs(IActor? Applier, IActor? Source, IActor? Target, IActor? Tool,
    PositionalEffectData PositionalEffectData);
