namespace Blastrix;

// Make meshes of what is otherwise drawn in its own way, for materials that want one. The new objects stand below the generator's.

public class GenerateFromSprite : Component
{
    public Mesh GenerateMeshFromSprite(Sprite sprite)
    {
        var mesh = new Mesh();
        foreach (var corner in sprite.Vertices) mesh.Vertices.Add(corner.XYZ());
        foreach (var corner in sprite.Triangles) mesh.Triangles.Add(corner);
        mesh.TextureCoordinates.AddRange(sprite.TextureCoordinates);
        return mesh;
    }

    public SceneObject GenerateSceneObjectFromSprite(Sprite sprite) => GeneratedMeshes.Place(sprite.name, transform, GenerateMeshFromSprite(sprite));

    public SceneObject GenerateRenderedSceneObjectFromSprite(Sprite sprite, Material material) =>
        GeneratedMeshes.Show(GenerateSceneObjectFromSprite(sprite), material);
}

public class GenerateFromTextMesh : Component
{
    public Mesh GenerateMeshFromTextMesh(WorldText textMesh) => textMesh.MakeMesh(out _);

    public SceneObject GenerateSceneObjectFromTextMesh(WorldText textMesh) => GeneratedMeshes.Place(textMesh.name, transform, GenerateMeshFromTextMesh(textMesh));

    public SceneObject GenerateRenderedSceneObjectFromTextMesh(WorldText textMesh, Material material)
    {
        // The characters come from the text, whatever the material shows elsewhere.
        var holder = GeneratedMeshes.Place(textMesh.name, transform, textMesh.MakeMesh(out var letters));
        var values = new PropertySet();
        values.SetTexture(PropertyId.MainTexture, letters);
        holder.GetComponent<MeshRenderer>()!.SetProperties(values);
        return GeneratedMeshes.Show(holder, material);
    }
}

/// <summary>For an object that shows a texture on a plain rectangle, which a mesh renderer has without being given a mesh.</summary>
public class GenerateQuadFromTexture : Component;

static class GeneratedMeshes
{
    /// <summary>An object that holds the mesh and doesn't show it yet.</summary>
    public static SceneObject Place(string name, Transform parent, Mesh mesh)
    {
        var holder = new SceneObject(name, parent);
        var renderer = holder.AddComponent<MeshRenderer>();
        renderer.enabled = false;
        renderer.Mesh = mesh;
        return holder;
    }

    public static SceneObject Show(SceneObject holder, Material material)
    {
        var renderer = holder.GetComponent<MeshRenderer>()!;
        renderer.SharedMaterial = material;
        renderer.enabled = true;
        return holder;
    }
}
