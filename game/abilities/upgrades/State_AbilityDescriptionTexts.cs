namespace Blastrix;

/// <summary>Writes the description of the displayed ability.</summary>
public class State_AbilityDescriptionTexts : ItemKeyOwnerBaseState
{
    [Authored] Label[] _descriptions = [];

    protected override void Evaluate(ItemKeyProvider? itemKey) =>
        _descriptions.Write(itemKey?.GetDataSet<DS_AbilityItem>().Description ?? "");
}
