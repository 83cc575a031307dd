namespace Norvane;

/// <summary>
/// Starts the first ability when the player presses a button. If the button is pressed again while an ability allows it, the next one in
/// the list follows, as in a combo.
/// </summary>
public class TarvosSimplePlayerAbilityInput : MonoStateComponent
{
    [Authored] string _inputName = "Jump";
    [Authored] ConfiguredUpdateField _inputUpdate = new();
    [Authored] List<SceneObject> _abilityBlueprints = [];
    [Authored, Resolved] DSGetter<ActorUserDataSet> _mainRunner = new();
    [Authored] NorqTagChecker _isBusyUsingAbilityCheck;
    [Authored] NorqTagChecker _allowChainCheck;
    [Authored] List<RelationKey> _userToUsedRelations = [];
    [Authored] List<RelationKey> _usedToUserRelations = [];
    int _index;

    protected override void OnEnter()
    {
        base.OnEnter();
        _inputUpdate.RegisterUpdate(this, OnInputUpdate);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _inputUpdate.UnregisterUpdate(this, OnInputUpdate);
    }

    void OnInputUpdate()
    {
        if (!IsRunning || !InputAxes.WasPressed(_inputName)) return;
        if (_abilityBlueprints.Count == 0)
        {
            Log.Info("No Abilities!");
            return;
        }
        if (!_isBusyUsingAbilityCheck.ContainsTag(Actor)) _index = 0;
        else if (_allowChainCheck.ContainsTag(Actor)) _index = (_index + 1) % _abilityBlueprints.Count;
        else return;

        var ability = _abilityBlueprints[_index];
        _mainRunner.Required.RequestStartAnActor(new()
        {
            RequestID = "PlayerAbilityInput",
            MainID = ActorExtensions.GetBlueprintID(ability),
            Blueprint = ability,
            UserToUsedRelations = _userToUsedRelations,
            UsedToUserRelations = _usedToUserRelations,
        });
    }
}
