namespace Blastrix;

/// <summary>Opens a panel the first time the unit reaches the maze's entrance.</summary>
public class Trigger_MazeEnterencePanel : TriggerArea2D
{
    [Authored] GenericKey _panelKey;
    bool _everTriggered;

    protected override void OnEnterPassed(Collider other, IActor? actor)
    {
        base.OnEnterPassed(other, actor);
        // The unit also passes here on the way home.
        if (_everTriggered || !BrixGameStateProvider.IsPlayerReleased) return;
        _everTriggered = true;
        GlobalServices.GetService<IGameStateDependentPanelProvideService>().PreparePanel(_panelKey, null, null, alsoOpen: true);
    }
}

/// <summary>Spawns one skeleton at the first of its points that is not in rock, and removes it when the trigger is disabled.</summary>
public class Trigger_MazeSkeletonSpawner : TriggerArea2D
{
    const float SkeletonScale = 0.85f;

    [Authored] Transform _spawnTestPointsParent;
    [Authored] SceneObject _skeletonBlueprint;
    [Authored] float _testRadius = 0.1f;

    Actor? _skeletonActor;

    protected override void OnEnterPassed(Collider other, IActor? actor)
    {
        base.OnEnterPassed(other, actor);
        if (_skeletonActor is not null || _spawnTestPointsParent.Children.FirstOrDefault(IsFree) is not { } point) return;
        var skeleton = Objects.Clone(_skeletonBlueprint, point.Position, Quaternion.Identity);
        skeleton.transform.LocalScale = new(SkeletonScale);
        _skeletonActor = skeleton.GetComponent<Actor>()!;
        _skeletonActor.InitializeIfNot();
        _skeletonActor.BeginIfNot();
    }

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        if (_skeletonActor.IsAlive())
        {
            _skeletonActor.StopIfNot();
            Objects.Destroy(_skeletonActor.sceneObject);
        }
        _skeletonActor = null;
    }

    bool IsFree(Transform point) =>
        Physics.OverlapCircle(point.Position.XY(), _testRadius, BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround)) is null;
}
