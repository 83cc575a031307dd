namespace Norvane;

/// <summary>A named group of scene objects.</summary>
[Toolkit]
public class SceneObjectStringPair : Pair<string, List<SceneObject>>;
