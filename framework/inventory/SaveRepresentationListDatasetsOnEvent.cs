namespace Norvane;

/// <summary>Saves the data of the items in some lists whenever an event is raised. Sub-lists are not included.</summary>
[Toolkit]
public class SaveRepresentationListDatasetsOnEvent : MonoStateComponent
{
    [Authored] ItemRepresentationList[] _representationLists = [];
    [Authored] EventField _event = new();

    protected override void OnEnter()
    {
        RegisterToEventField(_event, Save);
        FinishIfNot();
    }

    void Save(EventArgs args)
    {
        foreach (var list in _representationLists)
            foreach (var pair in list.Pairs) pair.DataContext?.SaveContextData();
    }
}
