/*
 * Follows a blueprint variable: the value found on entry is started, and each later change cancels
 * the old blueprint and starts the new one through the actor's runner data. Exit removes only the
 * listener, so later changes go unnoticed until the state enters again.
 */
namespace Norvane;

/// <summary>
/// Keeps the blueprint in a variable running, and replaces it when the variable changes. It continues after the state exits.
/// </summary>
public class TarvosDMRBlueprintStarterState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ActorUserDataSet> _runnerData = new();
    [Authored, Resolved] DSVarGetter<SceneObject?> _blueprint = new();
    [Authored] List<RelationKey> _userToUsedRelations = [];
    [Authored] List<RelationKey> _usedToUserRelations = [];

    public ActorUserDataSet RunnerData => _runnerData.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _blueprint.onValueChanged += OnBlueprintChanged;
        UntilExit(() => _blueprint.onValueChanged -= OnBlueprintChanged);
        // Comes after the subscription, so that a change caused by this first start is noticed
        // too.
        RequestStart(_blueprint.Value, "BlueprintStarterEnter");
    }

    void OnBlueprintChanged(IDataSetContext? senderMain, SceneObject? oldValue, SceneObject? newValue)
    {
        Log.Info("Blueprint Changed!");
        // The old blueprint is cancelled before the new one is requested, so the two requests
        // never arrive in reverse.
        if (oldValue.IsAlive())
            RunnerData.RequestCancelAnActor(new AURequestCancelSendArgs("BlueprintChange", ActorExtensions.GetBlueprintID(oldValue), 0));
        RequestStart(newValue, "BlueprintChange");
    }

    void RequestStart(SceneObject? blueprint, string requestID)
    {
        // An empty variable is allowed: clearing it cancels the old blueprint and starts nothing.
        if (!blueprint.IsAlive()) return;
        RunnerData.RequestStartAnActor(new()
        {
            RequestID = requestID,
            MainID = ActorExtensions.GetBlueprintID(blueprint),
            Blueprint = blueprint,
            UserToUsedRelations = _userToUsedRelations,
            UsedToUserRelations = _usedToUserRelations,
        });
    }
}
