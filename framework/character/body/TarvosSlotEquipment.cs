namespace Norvane;

/// <summary>
/// Something that a character wears or holds. It occupies slots of the character, and its parts follow the character's bones.
/// </summary>
public class TarvosSlotEquipment : Component, IConfigured
{
    [Authored, MayBeOmitted] Actor _selfMain;
    [Authored] List<BoundSkinnedMesh> _boundSkinnedMeshes = [];
    [Authored] List<BoneSlottedNonSkinnedMesh> _slottedNonSkinnedMeshes = [];

    void IConfigured.WhenConfigured()
    {
        _selfMain = GetComponent<Actor>()!;
        FindMeshesInChildren();
    }

    public void FindMeshesInChildren()
    {
        _boundSkinnedMeshes = [.. sceneObject.GetComponentsInChildren<BoundSkinnedMesh>(includeInactive: true)];
        _slottedNonSkinnedMeshes = [.. sceneObject.GetComponentsInChildren<BoneSlottedNonSkinnedMesh>(includeInactive: true)];
    }

    /// <summary>Puts it on the nearest actor above it.</summary>
    public void SlotInHierarchy()
    {
        if (sceneObject.GetComponentInParentExcludeSelf<IActor>() is { } character) Slot(character);
    }

    public void Slot(IActor character)
    {
        var renderers = AttachTo(character);
        character.GetDataSet<OccupiableSlotDataSet>().BeginOccupation(_selfMain);
        var worn = character.GetDataSet<ListDataSet<Renderer>>();
        foreach (var renderer in renderers) worn.Add(renderer);
    }

    /// <summary>Takes it off the nearest actor above it.</summary>
    public void UnslotInHierarchy()
    {
        if (sceneObject.GetComponentInParentExcludeSelf<IActor>() is { } character) Unslot(character);
    }

    public void Unslot(IActor character)
    {
        var renderers = AttachTo(character);
        var slots = character.GetDataSet<OccupiableSlotDataSet>();
        if (slots.ContainsOccupier(_selfMain)) slots.ReleaseOccupation(_selfMain);
        var worn = character.GetDataSet<ListDataSet<Renderer>>();
        foreach (var renderer in renderers) worn.Remove(renderer);
    }

    /// <summary>Binds all parts to the character's bones, and returns their renderers.</summary>
    List<Renderer> AttachTo(IActor character)
    {
        transform.SetParent(character.GetDataSet<IAnimPlayerDataSet>().AnimPlayer!.Animator.transform);
        List<Renderer> renderers = [];
        foreach (var part in _boundSkinnedMeshes)
        {
            part.BindToAnimatorInHierarchy();
            renderers.Add(part.SkinnedMeshRenderer!);
        }
        foreach (var part in _slottedNonSkinnedMeshes)
        {
            part.BindToTransformInMainHierarchy();
            renderers.AddRange(part.sceneObject.GetComponentsInChildren<Renderer>(includeInactive: true));
        }
        return renderers;
    }
}

/// <summary>A cloth that is bound to a character's bones on request.</summary>
public class BoundCloth : Component
{
    [Authored] BoundSkinnedMesh _boundSkinnedMesh;
    [Authored] List<string> _boneOrderByName = [];

    public void BindCloth() => _boundSkinnedMesh.BindToAnimatorInHierarchy();
}
