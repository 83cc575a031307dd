namespace Engine;

/// <summary>Marks the object at whose place the player hears the world.</summary>
public sealed class AudioListener : Component;
