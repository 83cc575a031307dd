/*
 * Points a controller's facing and look transforms at the movement transform of the actor related
 * to it by _characterKey. It tries once on entry, for a character that is already there, and again
 * whenever a relation with that key is added.
 */
namespace Norvane;

/// <summary>Lets a controller look and face where its character does, as soon as it has one.</summary>
public class TarvosCharacterAssignmentOperations : MonoStateComponent
{
    [Authored] RelationKey _characterKey;
    [Authored, Resolved] DSGetter<RelationDataSet> _relationData = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var relations = _relationData.Required;
        relations.onAddedRelation += OnAddedRelation;
        UntilExit(() => relations.onAddedRelation -= OnAddedRelation);
        Assign();
    }

    void OnAddedRelation(NorqRelationEventArgs args)
    {
        if (args.RelationKey == _characterKey) Assign();
    }

    void Assign()
    {
        // Having no character yet is normal: nothing changes until the relation is added.
        if (_relationData.Required.GetRelativeAtAddress([_characterKey]) is not { } character) return;
        Actor.SetFacingTransform(character.MovementTransform);
        Actor.SetLookTransform(character.MovementTransform);
        character.transform.LocalScale = Vector3.One;
    }
}
