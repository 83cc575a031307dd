namespace Blastrix;

/// <summary>An actor's main renderers. Each one that content leaves out is the first of its type on the actor or its children.</summary>
public class RendererDataset : DataSet
{
    public Renderer? Renderer;
    public SpriteRenderer? SpriteRenderer;
    public MeshRenderer? MeshRenderer;

    protected override void OnConfigureEditorData(IActor actor)
    {
        base.OnConfigureEditorData(actor);
        Renderer ??= actor.sceneObject.GetComponentInChildren<Renderer>();
        SpriteRenderer ??= actor.sceneObject.GetComponentInChildren<SpriteRenderer>();
        MeshRenderer ??= actor.sceneObject.GetComponentInChildren<MeshRenderer>();
    }
}

public class RendererManifest : TemplateSingleDataManifest<RendererDataset>
{
    protected override void OnConfigureEditorData(IActor? actor)
    {
        base.OnConfigureEditorData(actor);
        if (actor is not null) Installed?.ConfigureEditorData(actor);
    }
}
