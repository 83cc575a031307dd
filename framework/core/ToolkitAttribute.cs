namespace Norvane;

/// <summary>
/// Marks a class that nothing in the game uses yet: it is ready for new content. Remove the mark when you use the class.
/// </summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class ToolkitAttribute : Attribute;
