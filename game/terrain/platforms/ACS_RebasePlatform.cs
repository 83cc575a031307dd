namespace Blastrix;

public interface IRebasePlatformService;

/// <summary>Provides the platform's landing point while it is the base, and creates its visuals while the unit is near.</summary>
public class ACS_RebasePlatform : ActorMonoService<IRebasePlatformService>, IRebasePlatformService
{
    [Authored] DSGetter<ListDataSet<Transform>> _rebasePositions = DSGetter<ListDataSet<Transform>>.SingleGlobal();
    [Authored] DSGetter<DS_TerrainSectionsControl> _sectionsControl = DSGetter<DS_TerrainSectionsControl>.SingleGlobal();
    [Authored] DSVarGetter<ItemKeyProvider> _platformItemKey = new(DataSetInstallType.Single, DataSetAddressType.ContextOrUsers);
    [Authored] DSVarGetter<string> _selectedPlatform = new();
    DS_RebasePlatform _rebasePlatform = null!;

    public bool IsPlatformEstablished => _platformItemKey.Value.GetCountInDefaultInventory() > 0;

    protected override bool BeginOnActorInitialize => true;
    protected override IRebasePlatformService Service => this;

    public override void OnServiceBegin()
    {
        _rebasePlatform = Actor.GetDataSet<DS_RebasePlatform>();
        _platformItemKey.Get(Actor);
        _rebasePositions.GetDataSet(Actor);
        _selectedPlatform.Get(Actor);
        _sectionsControl.GetDataSet(Actor)!.onIsTravelingChanged += OnTravelingChanged;
        _rebasePlatform.PlatformVisualsActivateArea.onHasAnyDetectedActorChanged += OnDetectionChanged;
        _selectedPlatform.onValueChanged += OnSelectedBaseChanged;
        if (_selectedPlatform.Value == _platformItemKey.Value.Key) OfferLandingPoint();
        UpdateVisuals();
    }

    public override void OnServiceStop()
    {
        _rebasePositions.Required.Remove(_rebasePlatform.RebaseTransform);
        _sectionsControl.Required.onIsTravelingChanged -= OnTravelingChanged;
        _rebasePlatform.PlatformVisualsActivateArea.onHasAnyDetectedActorChanged -= OnDetectionChanged;
        _selectedPlatform.onValueChanged -= OnSelectedBaseChanged;
    }

    void OnTravelingChanged(bool isTraveling) => UpdateVisuals();
    void OnDetectionChanged(bool isNear, IActor unit) => UpdateVisuals();

    void OnSelectedBaseChanged(IDataSetContext? context, string old, string selected)
    {
        if (selected == _platformItemKey.Value.Key)
        {
            OfferLandingPoint();
            CreateEstablished();
            return;
        }
        _rebasePositions.Required.Remove(_rebasePlatform.RebaseTransform);
        DestroyNotEstablished();
        DestroyEstablished();
    }

    // Insert it first, because the first position is used. The level's own position is only for levels without platforms.
    void OfferLandingPoint() => _rebasePositions.Required.List.Insert(0, _rebasePlatform.RebaseTransform);

    void UpdateVisuals()
    {
        // Detection areas ignore a unit in a pipe, but both ends of the ride are on screen.
        var isShown = _rebasePlatform.PlatformVisualsActivateArea.HasAnyDetectedActor
            || _sectionsControl.Required.IsTraveling && IsPlatformEstablished;
        if (!isShown)
        {
            DestroyNotEstablished();
            DestroyEstablished();
        }
        else if (IsPlatformEstablished) CreateEstablished();
        else CreateNotEstablished();
    }

    void CreateEstablished()
    {
        DestroyNotEstablished();
        var platform = _rebasePlatform;
        if (platform.EstablishedSceneObject is not null) return;

        var visuals = Create(platform.EstablishedSceneObjectBlueprint);
        platform.EstablishedSceneObject = visuals.sceneObject;
        var machinery = visuals.GetDataSet<DS_PlatformEstablished>();
        foreach (var module in machinery.PlatformModules) platform.PlatformModules.Add(module);
        platform.RebaseDarkness = machinery.RebaseDarkness;
        platform.RebasePump = machinery.RebasePump;
        platform.ChangeBlastrixParticle = machinery.ChangeBlastrixParticle;
        platform.BlastrixChangeSound = machinery.BlastrixChangeSound;
        platform.PipeMovementSound = machinery.PipeMovementSound;
        visuals.BeginIfNot();
    }

    void CreateNotEstablished()
    {
        DestroyEstablished();
        if (_rebasePlatform.NotEstablishedSceneObject is not null) return;

        var visuals = Create(_rebasePlatform.NotEstablishedSceneObjectBlueprint);
        _rebasePlatform.NotEstablishedSceneObject = visuals.sceneObject;
        _rebasePlatform.EstablishAnimation = visuals.GetComponent<PlatformEstablishAnimation>();
        visuals.BeginIfNot();
    }

    Actor Create(SceneObject blueprint)
    {
        var visuals = Objects.Clone(blueprint, _rebasePlatform.Container.transform).GetComponent<Actor>()!;
        visuals.UserActor = Actor;
        visuals.InitializeIfNot();
        return visuals;
    }

    void DestroyEstablished()
    {
        Discard(_rebasePlatform.EstablishedSceneObject);
        _rebasePlatform.EstablishedSceneObject = null;
        _rebasePlatform.PlatformModules.Clear();
    }

    void DestroyNotEstablished()
    {
        Discard(_rebasePlatform.NotEstablishedSceneObject);
        (_rebasePlatform.NotEstablishedSceneObject, _rebasePlatform.EstablishAnimation) = (null, null);
    }

    // Objects are destroyed at the end of the frame, but the states must end before those of the next visuals begin.
    static void Discard(SceneObject? visuals)
    {
        if (!visuals.IsAlive()) return;
        visuals.GetComponent<Actor>()!.StopIfNot();
        Objects.Destroy(visuals);
    }
}
