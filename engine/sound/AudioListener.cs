namespace Engine;

/// <summary>Marks the object from whose position the player hears the world.</summary>
public sealed class AudioListener : Component;
