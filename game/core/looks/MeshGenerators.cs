namespace Blastrix;

// These create meshes of sprites and texts, for materials that need one. Each new object becomes a child of the generator's.

[Toolkit]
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

    public SceneObject GenerateSceneObjectFromSprite(Sprite sprite) =>
        GeneratedMeshes.Place(sprite.name, transform, GenerateMeshFromSprite(sprite));

    public SceneObject GenerateRenderedSceneObjectFromSprite(Sprite sprite, Material material) =>
        GeneratedMeshes.Show(GenerateSceneObjectFromSprite(sprite), material);
}

[Toolkit]
public class GenerateFromTextMesh : Component
{
    public Mesh GenerateMeshFromTextMesh(WorldText textMesh) => textMesh.MakeMesh(out _);

    public SceneObject GenerateSceneObjectFromTextMesh(WorldText textMesh) =>
        GeneratedMeshes.Place(textMesh.name, transform, GenerateMeshFromTextMesh(textMesh));

    public SceneObject GenerateRenderedSceneObjectFromTextMesh(WorldText textMesh, Material material)
    {
        // The glyphs come from the text, whatever texture the material has elsewhere.
        var holder = GeneratedMeshes.Place(textMesh.name, transform, textMesh.MakeMesh(out var letters));
        var values = new PropertySet();
        values.SetTexture(PropertyId.MainTexture, letters);
        holder.GetComponent<MeshRenderer>()!.SetProperties(values);
        return GeneratedMeshes.Show(holder, material);
    }
}

/// <summary>
/// For an object that shows a texture on a plain rectangle. A mesh renderer draws one by default, so there is nothing to generate.
/// </summary>
[Toolkit]
public class GenerateQuadFromTexture : Component;

static class GeneratedMeshes
{
    /// <summary>Creates an object with the mesh, without a renderer.</summary>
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
