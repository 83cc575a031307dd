namespace Norvane;

/// <summary>That one actor did something to another: who did it, from whom it came, whom it met, and with what.</summary>
public record struct InteractionArgs(IActor? Applier, IActor? Source, IActor? Target, IActor? Tool, PositionalEffectData PositionalEffectData);
