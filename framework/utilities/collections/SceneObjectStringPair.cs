namespace Norvane;

/// <summary>A named group of scene objects.</summary>
public class SceneObjectStringPair : Pair<string, List<SceneObject>>;
