namespace Blastrix;

public readonly record struct ShellDiscoveredArgs(ItemKeyProvider ShellItemKey);

/// <summary>A broken skin in the ground. When the unit touches it, its pieces come together and the skin is unlocked.</summary>
public class State_FoundShell : State_UnlockItemOnTimelineTrigger
{
    const float AssembleDelay = 0.25f, AssembleSeconds = 0.35f;

    [Authored, Resolved] DSGetter<DS_MiniMapGlobal> _miniMapGlobal = DSGetter<DS_MiniMapGlobal>.SingleGlobal();
    [Authored] EventField<ShellDiscoveredArgs> _shellDiscovered = new();
    [Authored] Transform[] _blastrixParts = [];
    /// <summary>The local position of each part in the complete skin.</summary>
    [Authored] Vector3[] _initialPositions = [];
    [Authored] ParticleSystem _brokenParticle;
    [Authored] SceneObject _miniMapContentBlueprint;
    [Authored] SceneObject _blastrixParent;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!ActivateTrigger) return;
        _brokenParticle.sceneObject.SetActive(true);
        _brokenParticle.Play();
        _miniMapGlobal.Required.AddMiniMapContent<MiniMapContent>(
            Actor, _miniMapContentBlueprint, new(_blastrixParent.transform.Position.XY(), 1), Item.Key, MiniMapContentTag.SonarDetectable);
    }

    protected override void OnExit()
    {
        base.OnExit();
        RemoveMarker();
    }

    protected override void OnTrigger(Collider collider, IActor? actor)
    {
        base.OnTrigger(collider, actor);
        foreach (var (part, position) in _blastrixParts.Zip(_initialPositions))
        {
            part.MoveLocalTo(position, AssembleSeconds).Delayed(AssembleDelay);
            part.TurnLocalTo(Quaternion.Identity, AssembleSeconds).Delayed(AssembleDelay);
        }
        RemoveMarker();
        _brokenParticle.Stop();
        _brokenParticle.sceneObject.SetActive(false);
    }

    protected override void OnTimelineStopped(TimelineDirector timeline)
    {
        base.OnTimelineStopped(timeline);
        HDebug.Log("Shell Discovered event raised");
        _shellDiscovered.Raise(Actor, new(Item));
    }

    void RemoveMarker() => _miniMapGlobal.Required.RemoveMiniMapContent<MiniMapContent>(Actor);
}

/// <summary>Opens its panel with the model of a skin that was just found. It also runs while the panel is closed.</summary>
public class State_ShellFoundPanel : ItemKeyOwnerBaseState
{
    [Authored] EventField<ShellDiscoveredArgs> _newShellFoundEvent = new();
    [Authored] RectTransform _spawnParent;
    [Authored] Label _where;

    Actor? _instance;
    DS_IToggleable _toggleable = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _toggleable = Actor.GetDataSet<DS_IToggleable>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_newShellFoundEvent, OnShellFound);
        _toggleable.onClosed += OnClosed;
        UntilExit(() => _toggleable.onClosed -= OnClosed);
    }

    protected override void OnExit()
    {
        base.OnExit();
        DestroyModel();
    }

    void OnShellFound(EventArgs args, ShellDiscoveredArgs found)
    {
        HDebug.Log("Shell found: " + found.ShellItemKey.Key);
        _itemKeyDataset.Value = found.ShellItemKey;
        // The tutorial selects the default skin automatically.
        var isWorn = found.ShellItemKey == DS_PlayerShellSkinLogic.GlobalSingle.DefaultPlayerSkin;
        _where.Text = isWorn ? "It is yours, and you are in it." : "It's waiting in the workshop.";
        DestroyModel();
        var model = Objects.Clone(found.ShellItemKey.GetDataSet<DS_BlastrixSkinItem>().UIModel!, _spawnParent);
        model.transform.ResetLocalValues();
        ((RectTransform)model.transform).Fill();
        model.SetActive(true);
        _instance = model.GetComponent<Actor>()!;
        _instance.InitializeIfNot();
        _instance.BeginIfNot();
        model.GetComponent<Actor_BlastrixSkinUIModel>()!.PlayIdleAnimation();
        ToggleableRequestProvider.OpenToggleable(Actor.ActorID);
    }

    void OnClosed(DS_IToggleable panel) => DestroyModel();

    void DestroyModel()
    {
        Objects.Destroy(_instance.OrNull()?.sceneObject);
        _instance = null;
    }
}

[Toolkit]
public class SAB_RecoverBlastrixSkins : AmbrelApplicationBehaviour;
